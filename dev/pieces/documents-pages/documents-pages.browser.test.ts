import type { Page } from 'playwright-core';
import { afterEach, beforeEach, expect, it } from 'vitest';
import type { OperationDocument } from '../../../src/api/graphql-executor';
import {
  AddOrderItemDocument,
  ApplyOrderDiscountDocument,
  CloseOrderDocument,
  CreateOrderDocument,
} from '../../../src/api/operations/orders/orders';
import { RecordPaymentDocument } from '../../../src/api/operations/payments/payments';
import { RecordPrintedReceiptDocument } from '../../../src/api/operations/payments/receipts';
import { CLOUD_PATHS } from '../../cloud/addresses';
import { askAs } from '../../cloud/ask-as';
import { startPieces } from '../start-pieces';

const pieces = startPieces();
let page: Page;

const button = (name: string | RegExp) => page.getByRole('button', { name, exact: true }).filter({ visible: true });
const tab = (name: string) => page.getByRole('tab', { name });
const text = (words: string | RegExp) => page.getByText(words, { exact: true }).filter({ visible: true }).first();

const NUMBERS = {
  kind: 'sale',
  fiscalNumber: '12',
  fiscalDate: '06032026',
  zRepNumber: '480',
  printerSerial: '99MEX012345',
};

function done(command: OperationDocument<object, never>, input: object): void {
  const { refusal } = askAs(pieces.world.cloud, 'marta')(command, {
    input: { locationId: 'porto', ...input },
  } as never);
  if (refusal) throw new Error(JSON.stringify(refusal));
}

/** Two plates at table 4, paid and closed. */
function sell(id: string, payment: object): void {
  done(CreateOrderDocument, { id, channel: 'dine_in', people: 2, tableId: 'porto-tavolo-4' });
  const dish = { orderId: id, productId: 'trofie-al-pesto', quantity: 2, modifierOptionIds: [] };
  done(AddOrderItemDocument, { id: `${id}-trofie`, ...dish });
  done(ApplyOrderDiscountDocument, { id: `${id}-sconto`, orderId: id, amountCents: 200 });
  const whole = { mode: 'full', emissionType: 'receipt', terminalId: 'porto-cassa-1' };
  done(RecordPaymentDocument, { orderId: id, id: `${id}-p`, idempotencyKey: id, ...whole, ...payment });
  done(CloseOrderDocument, { orderId: id, reconcile: { occurredAt: new Date().toISOString() } });
}

beforeEach(async () => {
  page = await pieces.open('documents-pages');
});
afterEach(() => page.context().close());

it('invoices what waits for it, once, and shows the invoice', async () => {
  const toFollow = { method: 'fatturaASeguire', customerId: 'cliente-14' };
  sell('lunedi', toFollow);
  sell('martedi', toFollow);
  await tab('Fatture').click();
  await text('Nessuna fattura.').waitFor();
  await tab('Da fatturare').click();
  await button('Emetti fattura').last().click();
  await page.getByRole('checkbox').first().click();

  // Not by the cloud's own fault: a browser repeats a call whose line broke without a word.
  await page.route(`**${CLOUD_PATHS.graphql}`, async (route) => {
    if (!route.request().postData()?.includes('PosCreateWorkInvoice')) return route.continue();
    await route.fetch();
    await route.abort();
  });
  await button(/^Emetti fattura · 1 ordine/).click();
  await text(/può essere già partita/).waitFor();
  await button('Annulla').click();
  await tab('Fatture').click();
  await button(/^1\/20\d\d$/).click();
  await text('Cantieri Navali Sturla Srl').waitFor();
  expect(pieces.world.cloud.state.invoices.size).toBe(1);
});

it('voids a receipt once, though the answer is lost, and shows it in the list', async () => {
  sell('sera', { method: 'card' });
  done(RecordPrintedReceiptDocument, { ...NUMBERS, paymentId: 'sera-p' });
  await tab('Scontrini').click();
  await button('480-12').click();
  await button('Storna').click();
  await text(/^La carta resta addebitata/).waitFor();
  pieces.world.faults.next({ kind: 'lost' }, 'PosVoidPhysicalReceipt');
  await button('Annulla lo scontrino').click();
  await text('Annullo in corso').waitFor();
  expect(await button('Storna').count()).toBe(0);
  expect(pieces.world.cloud.state.printJobs.get('sera-p_void')).toBeDefined();

  await button('Indietro').click();
  await text('Annullo in corso').waitFor();
  done(RecordPrintedReceiptDocument, { ...NUMBERS, kind: 'void', fiscalNumber: '13', paymentId: 'sera-p' });
  await text('Annullato').waitFor();
});

it('reads receipts page by page, and from the first again for every search', async () => {
  for (let index = 0; index < 21; index++) sell(`pranzo-${index}`, { method: 'card' });
  done(RecordPrintedReceiptDocument, { ...NUMBERS, paymentId: 'pranzo-0-p', fiscalNumber: '77' });
  await tab('Scontrini').click();
  await button('Carica altri').click();
  await button('480-77').waitFor();
  expect(await button('Carica altri').count()).toBe(0);
  await page.getByPlaceholder('Cerca numero dello scontrino').fill('0-77 ');
  await button('Senza numero').first().waitFor({ state: 'detached' });
  await button('480-77').waitFor();
});
