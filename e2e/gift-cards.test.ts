import { readFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import { expect } from 'vitest';
import { prepareZXingModule, writeBarcode } from 'zxing-wasm/writer';
import type { World } from '../dev/world';
import { it } from './till-page';
import type { TillPage } from './till-page';

const shot = (till: TillPage, name: string) =>
  process.env.SHOTS ? till.page.waitForTimeout(400).then(() => till.page.screenshot({ path: `${process.env.SHOTS}/${name}.png` })) : undefined;

/** Somebody holds a code in front of the till's camera, until another one takes its place. */
async function holdUp({ page, device }: TillPage, text: string): Promise<void> {
  const wasm = createRequire(import.meta.url).resolve('zxing-wasm/writer/zxing_writer.wasm');
  prepareZXingModule({ overrides: { wasmBinary: new Uint8Array(readFileSync(wasm)).buffer } });
  const { image } = await writeBarcode(text, { format: 'QRCode', scale: 16 });
  const picture = Buffer.from(await image!.arrayBuffer()).toString('base64');
  await device.grantPermissions(['camera']);
  await page.evaluate(async (png) => {
    const code = new Image();
    code.src = `data:image/png;base64,${png}`;
    await code.decode();
    const canvas = document.createElement('canvas');
    [canvas.width, canvas.height] = [1280, 720];
    const film = canvas.getContext('2d')!;
    setInterval(() => {
      film.fillStyle = 'white';
      film.fillRect(0, 0, canvas.width, canvas.height);
      film.drawImage(code, (canvas.width - code.width) / 2, (canvas.height - code.height) / 2);
    }, 100);
    const camera = { kind: 'videoinput', deviceId: 'film', label: '', groupId: '' } as MediaDeviceInfo;
    navigator.mediaDevices.enumerateDevices = async () => [camera];
    navigator.mediaDevices.getUserMedia = async () => canvas.captureStream();
  }, picture);
}

async function sellGiftCard(till: TillPage, { faults }: World): Promise<void> {
  const open = async () => {
    await till.button('Apri il menu').click();
    await till.button('Vendi gift card').click();
  };
  await open();
  await shot(till, 'sale');
  await till.button('€25,00').click();
  await till.button('Incassa €25,00 e stampa').click();
  await till.text('Vendi una gift card').waitFor({ state: 'detached' });
  faults.next({ kind: 'lost' }, 'PosSellGiftCard');
  await open();
  await till.button('Incassa €50,00 e stampa').click();
  await till.text('può essere già stata venduta').waitFor();
  await shot(till, 'sale-lost');
  await till.button('Annulla').click();
}

it('sells', { timeout: 200_000 }, async ({ openTill, world }) => {
  const layout = [...world.cloud.state.registerLayouts][0]!;
  world.cloud.state.registerLayouts.put({ ...layout, id: 'porto-layout', locationId: 'porto' });
  const till = await openTill(Number(process.env.W ?? 1280), 800);
  await till.start();
  try {
    await sellGiftCard(till, world);
    await till.button('Vai al banco').click();
    await till.button(/^Polpo e patate/).click();
    await till.page.waitForTimeout(1000);
    await shot(till, 'register');
  } finally {
    await shot(till, 'end');
  }
});
