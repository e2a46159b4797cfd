/** From this width on there is room for the order beside the amount. */
export const LARGE_DISPLAY_MIN_DP = 1000;

export type DisplayLayout = 'small' | 'large';

export const displayLayout = (width: number): DisplayLayout => (width >= LARGE_DISPLAY_MIN_DP ? 'large' : 'small');
