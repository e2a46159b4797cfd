export const SOH = 0x01;
export const STX = 0x02;
export const ETX = 0x03;
export const EOT = 0x04;
export const ACK = 0x06;
export const NAK = 0x15;
/** Sent alone by a terminal that is at work. */
export const KEEPALIVE = 0x7a;
export const LRC_INIT = 0x7f;

export const calculateLrc = (bytes: Uint8Array): number => bytes.reduce((lrc, byte) => lrc ^ byte, LRC_INIT);

const withLrc = (bytes: Uint8Array): Uint8Array => Uint8Array.of(...bytes, calculateLrc(bytes));

export const buildFrame = (payload: Uint8Array): Uint8Array => withLrc(Uint8Array.of(STX, ...payload, ETX));

export const ACK_FRAME = withLrc(Uint8Array.of(ACK, ETX));
export const NAK_FRAME = withLrc(Uint8Array.of(NAK, ETX));
