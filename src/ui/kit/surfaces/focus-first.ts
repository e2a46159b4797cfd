// On a device nobody walks through the pages with a keyboard.

export const focusButton = (_place: unknown): void => {};
export const focusFirst = (_place: unknown): void => {};
export const focusWindowOf = (_place: unknown): void => {};
