import { useDeferredValue, type ReactNode } from 'react';

/**
 * What a page can do without until the rest of it is there to be touched. Whoever stands around it keeps its place free, or
 * the page would move under the finger.
 */
export const SecondDrawing = ({ children }: { children: ReactNode }) => useDeferredValue(true, false) && children;
