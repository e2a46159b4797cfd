import { DisplayText } from './display-text';
import type { OneLineProps } from './one-line-props';

/** A text that gets smaller where it would be cut off. */
export const OneLine = (text: OneLineProps) => <DisplayText {...text} numberOfLines={1} adjustsFontSizeToFit />;
