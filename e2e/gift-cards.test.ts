/*
 * Sells gift cards at a till, uses a customer's reward, applies a coupon and pays with one of the
 * cards sold. Three of these steps lose the cloud's answer on purpose: the work is done there, but
 * the till sees a broken connection. The loss is armed just before the tap that it should hit, and
 * what the cloud holds is read from its state. The code of the first card sold is carried through
 * to the payment at the end.
 */
import { readFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import { expect } from 'vitest';
import { prepareZXingModule, writeBarcode } from 'zxing-wasm/writer';
import { CLOUD_PATHS } from '../dev/cloud/addresses';
import type { World } from '../dev/world';
import { it } from './till-page';
import type { TillPage } from './till-page';

const shot = async (till: TillPage, name: string) => {
  // Leaves before the pause, so a run without pictures is faster, and steps that need time have to
  // wait for themselves.
  if (!process.env.SHOTS) return;
  await till.page.waitForTimeout(500);
  await till.page.screenshot({ path: `${process.env.SHOTS}/${name}.png` });
};

/** The cloud does the next work of this kind, and nobody at the till hears of it. */
async function lose({ device }: TillPage, operation: string): Promise<void> {
  // One loss for each call of this function: the route stays in place afterwards but lets
  // everything through, so a second try by the till reaches the cloud and gets its answer.
  let isLost = false;
  await device.route(`**${CLOUD_PATHS.graphql}`, async (route) => {
    // Compares the text of the request, since all operations share one address. It matches the
    // beginning of a name, so an operation whose name merely starts with this one would be lost
    // too.
    if (isLost || !route.request().postData()?.includes(`mutation ${operation}`)) return route.fallback();
    // Set before the first await, or a second request coming in meanwhile would be lost as well.
    isLost = true;
    // Fetching first is what makes the cloud do the work. Aborting alone would lose the request
    // and not just its answer.
    await route.fetch();
    await route.abort();
  });
}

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

/**
 * Leaves out the cards whose ids begin with REGA, so the count is 1 after the first sale below and
 * 2 after the second.
 */
const codesSold = ({ cloud }: World) => [...cloud.state.giftCards].map(({ id }) => id).filter((id) => !/^REGA/.test(id));

async function sellGiftCard(till: TillPage, world: World): Promise<string> {
  const open = async () => {
    await till.button('Apri il menu').click();
    await till.button('Vendi gift card').click();
  };
  await open();
  await till.button('€25,00').click();
  await shot(till, 'sale');
  await till.button('Incassa €25,00 e stampa').click();
  // The window closes when the sale is through; read earlier, the cloud might not have the card
  // yet.
  await till.text('Vendi una gift card').waitFor({ state: 'detached' });
  // Taken while there is a single card, so it is surely the one for €25,00. The second sale adds
  // another code.
  const [code] = codesSold(world);

  // Armed after the first sale, which has to succeed to give a code for paying.
  await lose(till, 'PosSellGiftCard');
  await open();
  await till.button('Incassa €50,00 e stampa').click();
  await till.text(/può essere già stata venduta/).waitFor();
  await shot(till, 'sale-lost');
  await till.button('Annulla').click();
  // The second card exists although the till reported trouble, and cancelling has neither taken it
  // back nor sold a third.
  expect(codesSold(world)).toHaveLength(2);
  return code!;
}

async function usePoints(till: TillPage): Promise<void> {
  await till.button(/^Banco/).click();
  await till.page.getByLabel('Cliente', { exact: true }).fill('Giulia');
  await till.page.getByRole('button', { name: /^Giulia Parodi/ }).first().click();
  await till.text('Un dolce').waitFor();
  await till.page.waitForTimeout(1500);
  await shot(till, 'info');
  // Set up only now, right before the reward is used, so that choosing the customer goes
  // undisturbed.
  await lose(till, 'PosRedeemReward');
  await till.button('Usa').click();
  await till.page.waitForTimeout(1500);
  await shot(till, 'info-lost');
  await till.button('Chiudi').click();
}

it('sells', { timeout: 200_000 }, async ({ openTill, world }) => {
  const layout = [...world.cloud.state.registerLayouts][0]!;
  // Has to be in the cloud before the till opens. The copy keeps the first layout's content and
  // belongs to the location porto.
  if (process.env.OWN) world.cloud.state.registerLayouts.put({ ...layout, id: 'porto-layout', locationId: 'porto' });
  const till = await openTill(Number(process.env.W ?? 1280), 800);
  await till.start();
  try {
    const code = await sellGiftCard(till, world);
    await till.button('Vai al banco').click();
    await till.button(/^Polpo e patate/).click();
    await till.button(/^Polpo e patate/).click();
    await till.page.waitForTimeout(1000);
    await usePoints(till);
    await shot(till, 'register');
    await till.button('Pagamenti').click();
    await shot(till, 'payments');
    await till.button('Chiudi').click();
    await till.button('Coupon').click();
    await till.page.getByLabel('Codice').fill('benvenuto');
    await till.text(/sul conto/).waitFor();
    await shot(till, 'coupon');
    await till.button('Applica').click();
    await till.page.waitForTimeout(1000);
    // With a width given, the keypad is expected behind a tab and has to be brought up before
    // paying.
    if (process.env.W) await till.page.getByRole('tab', { name: 'Tastierino' }).click();
    await till.button('Cassa').click();
    await till.button('Avanti').click();
    await till.button('Gift card').click();
    await till.page.getByLabel('Codice della gift card').fill(code);
    await till.text('Saldo').waitFor();
    await shot(till, 'pay');
    // The card is already entered and its balance shown, so the loss hits the payment itself.
    await lose(till, 'PosPayWithGiftCard');
    await till.button(/^Paga /).click();
    await till.page.waitForTimeout(2000);
    await shot(till, 'paid');
  } finally {
    // Also runs when a step above fails, and then shows where the till got stuck; the error still
    // ends the test.
    await shot(till, 'end');
  }
});
