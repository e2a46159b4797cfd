import { createContext, use } from 'react';
import type { LocalStack } from './local-stack';

const Context = createContext<LocalStack | null>(null);

/** Stands around everything that is drawn once the till's database is open. */
export const LocalStackProvider = Context.Provider;
export const useLocalStack = (): LocalStack => use(Context)!;
