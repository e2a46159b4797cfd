import { messageOf } from '../../../domain/message-of';
import { log } from '../../../platform/log';

export const FIELD_PULL_INTERVAL_MS = 120_000;

interface FieldWorksLoop {
  pull(): Promise<unknown>;
  /** Registers for the sync engine's status; answers how to stop listening, as the next one does. */
  subscribeStatus(listener: (status: { online: boolean }) => void): () => void;
  onForeground(listener: () => void): () => void;
  intervalMs?: number;
}

const triggers = new Set<() => void>();

/** Pulls now, or once more after the pull that is running. */
export function requestFieldWorksPull(): void {
  for (const trigger of triggers) trigger();
}

/** Keeps the works on the device as the cloud has them until the returned function is called. Never pulls twice at once. */
export function startFieldWorksPull(loop: FieldWorksLoop): () => void {
  let isStopped = false;
  let isPulling = false;
  let isWanted = false;
  let wasOnline: boolean | null = null;

  function trigger(): void {
    if (isStopped) return;
    isWanted = true;
    if (!isPulling) void run();
  }

  async function run(): Promise<void> {
    isPulling = true;
    while (isWanted && !isStopped) {
      isWanted = false;
      try {
        await loop.pull();
      } catch (error) {
        const message = messageOf(error);
        log.warn('sync: pull degli interventi non riuscito, si riprova al prossimo giro', { message });
      }
    }
    isPulling = false;
  }

  const timer = setInterval(trigger, loop.intervalMs ?? FIELD_PULL_INTERVAL_MS);
  const stops = [
    loop.onForeground(trigger),
    loop.subscribeStatus(({ online }) => {
      if (online && wasOnline === false) trigger();
      wasOnline = online;
    }),
  ];
  triggers.add(trigger);
  trigger();

  return () => {
    isStopped = true;
    clearInterval(timer);
    triggers.delete(trigger);
    for (const stop of stops) stop();
  };
}
