import type { Ref } from 'react';
import type { ViewInstance } from 'react-native';

/** For a view that lies over its siblings: on a device nobody walks behind it with a keyboard. */
export const useOverParent = (): Ref<ViewInstance> => null;
