import { readFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import { expect } from 'vitest';
import { prepareZXingModule, writeBarcode } from 'zxing-wasm/writer';
import { CLOUD_PATHS } from '../../dev/cloud/addresses';
import type { World } from '../../dev/world';
import { it, type TillPage } from '../till-page';

/** The cloud does the next work of this kind, and nobody at the till hears of it. */
async function lose({ device }: TillPage, operation: string): Promise<void> {
  let isLost = false;
  await device.route(`**${CLOUD_PATHS.graphql}`, async (route) => {
    if (isLost || !route.request().postData()?.includes(`mutation ${operation}`)) return route.fallback();
    isLost = true;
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

/** Sells two cards, the second one through a line that breaks, and answers the code of the first. */
async function sellGiftCards(till: TillPage, { cloud }: World): Promise<string> {
  const known = new Set([...cloud.state.giftCards].map(({ id }) => id));
  const sold = () => [...cloud.state.giftCards].map(({ id }) => id).filter((id) => !known.has(id));
  const open = async () => {
    await till.button('Apri il menu').click();
    await till.button('Vendi gift card').click();
  };
  await open();
  await till.button('€25,00').click();
  await till.button('Incassa €25,00 e stampa').click();
  await till.text('Vendi una gift card').waitFor({ state: 'detached' });
  const [code] = sold();

  await lose(till, 'PosSellGiftCard');
  await open();
  await till.button('Incassa €50,00 e stampa').click();
  await till.text('Vendi una gift card').waitFor({ state: 'detached' });
  expect(sold()).toHaveLength(2);
  return code!;
}

/** A voucher is good once, also for a till that didn't hear so the first time. One read by mistake comes back. */
async function takeVouchers(till: TillPage): Promise<void> {
  await holdUp(till, 'PRANZ0000001');
  await lose(till, 'PosRedeemMealVoucher');
  await till.button('QR').click();
  await till.text('Serve la connessione').waitFor();
  await till.button('Chiudi').click();
  await till.text('Buono pasto valido').waitFor();
  await till.button('Chiudi').click();
  await till.button('QR').click();
  await till.text('Buono già usato').waitFor();
  await holdUp(till, 'PRANZ0000003');
  await till.button('Chiudi').click();
  await till.text('Buono pasto valido').waitFor();
  await till.button('Annulla l’uso').click();
  await till.text('Annullare l’uso del buono?').waitFor();
  await till.button('Annulla l’uso').click();
  await till.text('Uso annullato').waitFor();
  await till.button('Chiudi').click();
}

/** A dessert for the points of Giulia, who is on the order from then on, and five euros for a coupon. */
async function takeDiscounts(till: TillPage): Promise<void> {
  await till.button(/^Banco/).click();
  await till.page.getByLabel('Cliente', { exact: true }).fill('Giulia');
  await till.page
    .getByRole('button', { name: /^Giulia Parodi/ })
    .first()
    .click();
  await till.text('Un dolce').waitFor();
  await lose(till, 'PosRedeemReward');
  await till.button('Usa').click();
  await till.text('Giulia Parodi · 140 punti').waitFor();
  await till.button('Chiudi').click();

  await till.button('Coupon').click();
  await till.page.getByLabel('Codice').fill('benvenuto');
  await till.button('Applica').click();
  await till.text('−€ 11,00').waitFor();

  // A slip on the keypad must not cost them both.
  await till.text('−€ 11,00').click();
  await till.button('Cancella le righe scelte').click();
  await till.text(/^Lo sconto viene da punti o da un coupon/).waitFor();
  await till.button('Annulla').click();
  await till.text('−€ 11,00').click();
}

it('takes gift cards, points, coupons and vouchers once, whatever the till hears', async ({ openTill, world }) => {
  const { registerLayouts, giftCards, orders, payments, points, vouchers } = world.cloud.state;
  // The camera has its button where the business gave it one.
  registerLayouts.put({ ...[...registerLayouts][0]!, id: 'porto-layout', locationId: 'porto' });
  const till = await openTill();
  await till.start();
  const code = await sellGiftCards(till, world);
  await till.button('Vai al banco').click();
  await takeVouchers(till);
  for (const _dish of [1, 2]) await till.button(/^Polpo e patate/).click();
  await takeDiscounts(till);

  await till.button('Cassa').click();
  await till.button('Avanti').click();
  await till.button('Gift card').click();
  await holdUp(till, code);
  await till.button('Inquadra il QR').click();
  await lose(till, 'PosPayWithGiftCard');
  await till.button('Paga €17,00').click();
  await till.text(/^Ancora niente su questo ordine/).waitFor();

  const paid = [...payments].filter(({ method }) => method === 'giftCard');
  expect(paid.map(({ amountCents }) => amountCents)).toEqual([1700]);
  expect([giftCards.get(code)!.balanceCents, points.get('cliente-1')!.balance]).toEqual([800, 140]);
  expect(vouchers.get('PRANZ0000003')!.redemption).toBeNull();
  await expect.poll(() => orders.get(paid[0]!.orderId)!.status).toBe('closed');
});
