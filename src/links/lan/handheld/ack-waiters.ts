import type { MotherAnswer } from '../../../sync/send/handheld/forwarded-command';

const ACK_TIMEOUT_MS = 5000;

/** Commands that the mother till has and hasn't answered yet, one wait for each id. */
export function createAckWaiters() {
  const waiters = new Map<string, (answer: MotherAnswer) => void>();

  return {
    /** `hear` is called before anything else that she says is heard. */
    wait(commandId: string, hear: (answer: MotherAnswer) => void): Promise<MotherAnswer> {
      waiters.get(commandId)?.('unreachable');
      return new Promise((resolve) => {
        const settle = (answer: MotherAnswer) => {
          clearTimeout(timer);
          if (waiters.get(commandId) === settle) waiters.delete(commandId);
          hear(answer);
          resolve(answer);
        };
        const timer = setTimeout(settle, ACK_TIMEOUT_MS, 'unreachable');
        waiters.set(commandId, settle);
      });
    },
    settle: (commandId: string, answer: MotherAnswer) => waiters.get(commandId)?.(answer),
    giveUp: () => [...waiters.values()].forEach((settle) => settle('unreachable')),
  };
}
