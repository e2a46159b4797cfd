let tillId: string | null = null;
let isHandheld = false;
let device: string | null = null;

/** On a handheld the till is its mother. */
export function setRequestTerminalId(terminalId: string | null, handheld = false): void {
  tillId = terminalId;
  isHandheld = handheld;
}

export function setRequestDeviceId(deviceId: string | null): void {
  device = deviceId;
}

export const currentRequestDeviceId = (): string | null => device;
export const currentRequestTerminalId = (): string | null => tillId;

/** A handheld that doesn't know its own id yet says nothing, lest it pass for its mother. */
export function terminalIdHeader(): { 'x-terminal-id'?: string } {
  if (tillId === null || (isHandheld && device === null)) return {};
  return { 'x-terminal-id': isHandheld ? `${tillId}:${device}` : tillId };
}
