import type { ViewProps } from 'react-native';

/** For what keeps its place while something lies over it: neither a screen reader nor the Tab key must find it. */
export const behind = (isCovered: boolean) => ({ 'aria-hidden': isCovered, inert: isCovered }) as ViewProps;
