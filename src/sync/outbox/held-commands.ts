import { onePerApp } from '../../platform/app-memory';

// A command may leave better informed a moment later: with the position that the device is still looking for. The wait
// is nowhere stored: an app that starts anew sends the command as it is.
const heldUntil = onePerApp(() => new Map<string, number>());

/** Keeps a command from leaving before that moment of the till's time, or before it is let go. */
export function holdCommand(id: string, untilMs: number): void {
  heldUntil().set(id, untilMs);
}

export const letCommandGo = (id: string): boolean => heldUntil().delete(id);

export const heldUntilMs = (id: string): number => heldUntil().get(id) ?? 0;
