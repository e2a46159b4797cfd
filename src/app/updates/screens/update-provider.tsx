import { createContext, use } from 'react';
import { useObserved } from '../../../ui/kit/observed';
import type { AppUpdates } from '../app-updates';

const Updates = createContext<AppUpdates | null>(null);

/** Stands around the whole app. */
export const UpdateProvider = Updates.Provider;
export const useUpdates = (): AppUpdates => use(Updates)!;
export const useShownUpdate = () => useObserved(useUpdates().shown);
