// On a device nobody walks through the windows with a keyboard.

export const noteFocus = (_focused: { target: unknown }): void => {};
export const returnFocus = (_from?: unknown): void => {};
