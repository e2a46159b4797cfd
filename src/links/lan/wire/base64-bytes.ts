const STANDARD = /^(?:[A-Za-z0-9+/]{4})*(?:[A-Za-z0-9+/]{2}==|[A-Za-z0-9+/]{3}=)?$/;

/** Null for anything but standard base64 with its padding. */
export const fromBase64 = (text: string): Uint8Array | null =>
  STANDARD.test(text) ? Uint8Array.from(atob(text), (char) => char.charCodeAt(0)) : null;
