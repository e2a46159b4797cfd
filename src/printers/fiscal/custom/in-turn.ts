import { messageOf } from '../../../domain/message-of';
import { RtUnreachableError } from '../rt-unreachable-error';

/** Answers with an empty text, in which nothing is found, when the printer gives no answer. */
export type Ask = (command: string) => Promise<string>;

/** Asks one thing after the other, and no more once the printer is gone: each try costs seconds. */
export function askInTurn(send: Ask, failed: (command: string, message: string) => void): Ask {
  let isGone = false;
  return async (command) => {
    if (isGone) return '';
    try {
      return await send(command);
    } catch (error) {
      failed(command, messageOf(error));
      isGone = error instanceof RtUnreachableError;
      return '';
    }
  };
}

/** Notes what a printer was asked for in vain. */
export function noteUnreadable() {
  const unreadable: string[] = [];
  const read = <Value>(name: string, value: Value | null | undefined): Value | null => {
    if (value == null) unreadable.push(name);
    return value ?? null;
  };
  return { unreadable, read };
}
