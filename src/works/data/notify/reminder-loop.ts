import { log } from '../../../platform/log';
import { subscribeFieldWork } from '../store/field-work-changes';

const SETTLE_MS = 1000;

/** One after the other, also when the till moves to another location: the last one's reminders stand. */
let lastPass = Promise.resolve();

/** Runs `pass` soon, and again after every change of the works on the device, until the returned function is called. */
export function followWithReminders(pass: () => Promise<void>): () => void {
  let isStopped = false;
  let isWaiting = false;

  async function run(): Promise<void> {
    isWaiting = false;
    if (isStopped) return;
    try {
      await pass();
    } catch (error) {
      log.warn('promemoria: non riprogrammati, si riprova al prossimo cambio', error);
    }
  }

  function settled(): void {
    if (isWaiting) return;
    isWaiting = true;
    lastPass = lastPass.then(run);
  }

  let timer = setTimeout(settled, SETTLE_MS);
  const stopListening = subscribeFieldWork(() => {
    clearTimeout(timer);
    timer = setTimeout(settled, SETTLE_MS);
  });
  return () => {
    isStopped = true;
    clearTimeout(timer);
    stopListening();
  };
}
