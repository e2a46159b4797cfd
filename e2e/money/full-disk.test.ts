import { expect } from 'vitest';
import { it, type TillPage } from '../till-page';

declare global {
  interface Window {
    /** Shared with the database: 1 while the disk is full. */
    isDiskFull: Int32Array;
  }
}

/** Stands before the database's own code. */
const REFUSING_WRITES = `{
  let isDiskFull = [0];
  addEventListener('message', ({ data }) => (isDiskFull = data.isDiskFull ?? isDiskFull));
  const { write } = FileSystemSyncAccessHandle.prototype;
  FileSystemSyncAccessHandle.prototype.write = function (...given) {
    if (isDiskFull[0]) throw new DOMException('No room', 'QuotaExceededError');
    return write.apply(this, given);
  };
}\n`;

/** The app starts anew on a device whose disk can be filled. */
async function startOnSmallDisk(till: TillPage): Promise<(isFull: boolean) => Promise<void>> {
  await till.device.addInitScript(() => {
    window.isDiskFull = new Int32Array(new SharedArrayBuffer(4));
    window.Worker = class extends Worker {
      override postMessage(message: unknown): void {
        const isStart = typeof message === 'object';
        super.postMessage(isStart ? { ...message, isDiskFull: window.isDiskFull } : message);
      }
    };
  });
  await till.device.route(/\/database-\w+\.js$/, async (route) => {
    const response = await route.fetch();
    await route.fulfill({ response, body: REFUSING_WRITES + (await response.text()) });
  });
  await till.restart();
  return (isFull) => till.page.evaluate((full) => void (window.isDiskFull[0] = full), Number(isFull));
}

it('tells whoever taps on a full device, and keeps the guests’ money until there is room', async ({
  openTill,
  world,
}) => {
  const till = await openTill();
  await till.start();
  const fillDisk = await startOnSmallDisk(till);
  await till.button('Vai al banco').click();
  const order = (dish: string) => till.button(new RegExp(`^${dish}`)).click();
  await order('Polpo e patate');

  await fillDisk(true);
  await order('Cappon magro');
  await till.text(/^Memoria piena o occupata/).waitFor();
  await till.button('Chiudi').click();
  await fillDisk(false);
  await order('Cappon magro');

  await fillDisk(true);
  await till.button('Contanti').click();
  await till.text(/la cassa scrive l’incasso da sola/).waitFor();
  await fillDisk(false);
  const { payments } = world.cloud.state;
  await expect.poll(() => [...payments].map(({ amountCents }) => amountCents)).toEqual([3200]);
});
