import { expect, it, vi } from 'vitest';
import { log } from '../../platform/log';
import { ledgerMarkFailed, ledgerMarkPrinting } from '../../print/ledger/ledger-moves';
import { recordJob } from '../../print/ledger/record-job';
import type { PrintAnswer } from '../../print/sheets/copy-printing';
import { openTillWithCloud } from '../../sync/send/till-fixture';
import { GiftCardSale, saleBlock, type GiftCardCounter } from './gift-card-sale';

const QUEUED: PrintAnswer = { status: 'queued', printerId: 'printer' };

function openCounter(printCopy: GiftCardCounter['printing']['printCopy'] = () => QUEUED) {
  vi.spyOn(log, 'warn').mockReturnValue();
  const { db, cloud, faults, sender } = openTillWithCloud();
  const sale = new GiftCardSale(db);
  let waitedMs = 0;
  const sleep = async (ms: number) => void (waitedMs += ms);
  const counter = { db, locationId: 'porto', locationName: 'Porto', executor: sender, printing: { printCopy }, sleep };
  return {
    db,
    sale,
    faults,
    state: () => sale.state.get(),
    sell: () => sale.sell(counter),
    /** The till goes dark, and somebody sells at it again. */
    async sellAfterRestart(): Promise<GiftCardSale> {
      const next = new GiftCardSale(db);
      await next.sell(counter);
      return next;
    },
    waitedMs: () => waitedMs,
    /** What the cards that were sold are worth. */
    sold: () =>
      [...cloud.state.orders]
        .flatMap(({ id }) => cloud.state.orderLines.where('orderId', id))
        .filter(({ type }) => type === 'gift_card')
        .map(({ unitPriceCents }) => unitPriceCents),
  };
}

it('sells nothing until there is an amount, and then one card for however many taps', async () => {
  const { sale, sell, sold, state } = openCounter();
  sale.edit({ amountCents: 'other' });
  expect([saleBlock(state(), true), await sell()]).toEqual(['Batti un importo.', false]);
  sale.edit({ typedAmount: '33,00', email: '  ' });
  await Promise.all([sell(), sell()]);
  expect(sold()).toEqual([3300]);
});

it.each([1, 2])('sells one card, and tells its code, though the first %i answers are lost', async (lost) => {
  const { sale, sell, sold, state, faults } = openCounter();
  for (let answer = 0; answer < lost; answer++) faults.next({ kind: 'lost' }, 'PosSellGiftCard');
  await sell();
  if (lost === 2) {
    expect(state()).toMatchObject({ sold: null, errorText: expect.stringMatching('può essere già stata venduta') });
    sale.edit({ amountCents: 2500 });
    // Somebody closes the window, and the guest still has no card.
    expect(sale.leave()).toBe(true);
    await sell();
  }
  expect(sold()).toEqual([5000]);
  expect(state()).toMatchObject({ errorText: null, sold: { code: expect.stringMatching(/^[\dA-Z]{12}$/) } });

  expect(sale.leave()).toBe(true);
  await sell();
  expect(sold()).toEqual([5000, 5000]);
});

it('sells one card, and tells its code, though the till goes dark before anybody has it', async () => {
  const { db, sell, sold, faults, sellAfterRestart } = openCounter();
  for (let answer = 0; answer < 2; answer++) faults.next({ kind: 'lost' }, 'PosSellGiftCard');
  await sell();
  expect(new GiftCardSale(db).state.get()).toMatchObject({ isInDoubt: true, amountCents: 5000 });
  const code = (await sellAfterRestart()).state.get().sold?.code;
  // Nor has anybody written it down yet.
  const again = await sellAfterRestart();
  expect([sold(), again.state.get().sold?.code]).toEqual([[5000], code]);
  again.leave();
  await sellAfterRestart();
  expect(sold()).toEqual([5000, 5000]);
});

it('lets a refused sale be tried again', async () => {
  const { sell, state, faults } = openCounter();
  faults.next({ kind: 'refused', code: 'GIFT_CARD_INVALID', rule: 'gift_card_amount_invalid' }, 'PosSellGiftCard');
  await sell();
  expect([state().errorText, saleBlock(state(), true)]).toEqual(['L’importo non è valido.', null]);
});

it.each<{ paper: string; prints: (db: Parameters<typeof recordJob>[0], id: string) => PrintAnswer; why: string }>([
  {
    paper: 'never asked for',
    prints: () => ({ status: 'skipped', reason: 'la stampa è ferma' }),
    why: 'la stampa è ferma',
  },
  { paper: 'never heard of again', prints: () => QUEUED, why: 'la stampante non ha risposto in tempo' },
  {
    paper: 'refused by the printer',
    prints(db, id) {
      recordJob(db, { id, kind: 'courtesy_copy', subjectId: id, amountCents: 1, payload: '{}', jobAt: '' });
      ledgerMarkPrinting(db, id);
      ledgerMarkFailed(db, id, 'manca la carta');
      return QUEUED;
    },
    why: 'manca la carta',
  },
])('shows the code of a card whose receipt is $paper', async ({ prints, why }) => {
  const counter = openCounter(({ subjectId }) => prints(counter.db, `gift_card:${subjectId}`));
  expect(await counter.sell()).toBe(false);
  expect(counter.state().sold).toMatchObject({
    code: expect.stringMatching(/^[\dA-Z]{12}$/),
    notice: `La ricevuta non è uscita: ${why}. Scrivi il codice a mano.`,
  });
  expect(counter.waitedMs()).toBe(why.includes('in tempo') ? 30_500 : 0);
});
