import { expect, it, vi } from 'vitest';
import type { AuthorizeRequest } from '../../accounts/authorize/authorize';
import { recordJob } from '../../print/ledger/record-job';
import { replaceCatalog } from '../../store/catalogue/catalogue-store';
import type { CatalogProduct } from '../../store/catalogue/records';
import { openTillDb } from '../../store/db/open-till';
import { addItem, addOrder } from '../../store/orders/order-fixtures';
import { readItems, type WorkOrderItem } from '../../store/orders/work-order-item';
import { queuePayment, takePayment } from '../../store/payments/payment-fixtures';
import { queuedInLane } from '../../sync/outbox/queue/outbox-queries';
import { PRODUCTS } from '../screen/register-fixture';
import { createSelectionStore } from '../selection/selection-store';
import type { KeypadConfirmState } from './keypad-confirm-store';
import { KeypadModel, type KeypadHost, type KeypadMessage } from './keypad-model';
import { unusedTypingText } from './unused-typing';

type Lines = Record<string, Partial<WorkOrderItem>>;

/** A keypad over an order of these lines, the selected ones among them. */
function openKeypad(lines: Lines, selected: string[] = [], facts: Partial<KeypadHost> = {}) {
  const db = openTillDb(':memory:');
  addOrder(db, 'order');
  Object.entries(lines).forEach(([id, line], sortIndex) => addItem(db, 'order', id, { name: id, sortIndex, ...line }));
  const selection = createSelectionStore();
  selection.toggle(selected);

  const asked: (AuthorizeRequest | null)[] = [];
  const seen = { state: null as KeypadConfirmState | null, message: null as KeypadMessage | null };
  const host: KeypadHost = {
    db,
    orderId: 'order',
    selection,
    mode: null,
    typed: null,
    disabled: false,
    approve: async (request) => {
      asked.push(request);
      return { signer: request && 'manager' } as Awaited<ReturnType<KeypadHost['approve']>>;
    },
    onClear: () => {},
    onModeChange: (mode) => keypad.follow({ ...host, mode }),
    onConfirmStateChange: (state) => (seen.state = state),
    onSelectionConsumed: () => selection.clear(),
    onChanged: () => {},
    ...facts,
  };
  const keypad = new KeypadModel(host, (message) => (seen.message = message));
  keypad.follow(host);
  return {
    db,
    host,
    keypad,
    selection,
    asked,
    seen,
    type: (...keys: string[]) => keys.forEach(keypad.type),
    /** What stands in the order, as "2 pizza 850". */
    order: () =>
      readItems(db, 'order')
        .filter(({ status }) => status !== 'deleted')
        .map((line) => `${line.quantity} ${line.name} ${line.unitPriceCents}`),
  };
}

const settled = () => new Promise((resolve) => setTimeout(resolve));

it('counts every key, however fast they come, up to nine digits', () => {
  const { type, seen } = openKeypad({ pizza: {} }, ['pizza'], { mode: 'amount' });
  type('1', '2', '00');
  expect(seen.state).toMatchObject({ digits: '1200', displayText: '12,00', glyph: '€', canConfirm: true });
  type('34567', '8');
  expect(seen.state).toMatchObject({ digits: '120034567' });
});

it.each<[string, Partial<KeypadHost>, string]>([
  ['no mode', {}, 'Scegli prima una modalità: da soli, i numeri non cambiano niente.'],
  ['no permission', { mode: 'amount', disabled: true }, 'Non hai il permesso di scrivere su questo ordine.'],
  [
    'an order that was closed elsewhere',
    { mode: 'amount', disabled: true, orderId: 'closed' },
    "L'ordine è stato chiuso altrove: non accetta più modifiche.",
  ],
  [
    'nothing to take a discount off',
    { mode: 'percent', orderId: '' },
    'Ancora niente su questo ordine: tocca un prodotto per aggiungerlo.',
  ],
])('with %s a digit only tells so', (_why, facts, text) => {
  const { type, seen } = openKeypad({}, [], facts);
  type('5');
  expect(seen).toMatchObject({ message: { kind: 'blocked', text }, state: { digits: '0', canConfirm: false } });
});

it('takes back a digit, then the mode, then the selected line, then the course', async () => {
  const lines: Lines = { pizza: {}, beer: {}, course: { type: 'course' } };
  const { keypad, type, order, seen } = openKeypad(lines, ['pizza'], { mode: 'quantity', activeCourseId: 'course' });
  type('7');
  keypad.erase();
  expect(seen.state).toMatchObject({ digits: '0', mode: 'quantity' });
  keypad.erase();
  expect([seen.state?.mode, order().length]).toEqual([null, 3]);
  keypad.erase();
  keypad.erase();
  await settled();
  expect(order()).toEqual(['1 beer 850', '1 course 850']);
  keypad.erase();
  await settled();
  expect(order()).toEqual(['1 beer 850']);
});

it('asks before a discount goes that the guest had for points or a coupon, and before no other', async () => {
  const discount = { type: 'discount', unitPriceCents: -100 } as const;
  const onClear = vi.fn();
  const lines: Lines = { pizza: {}, Sconto: discount, 'Coupon BENVENUTO': discount };
  const { keypad, selection, order } = openKeypad(lines, ['Sconto'], { onClear });
  keypad.erase();
  await settled();
  expect([order().length, onClear.mock.calls]).toEqual([2, []]);
  selection.toggle(['Coupon BENVENUTO']);
  keypad.erase();
  await settled();
  expect([order().length, onClear.mock.calls]).toEqual([2, [[['Coupon BENVENUTO']]]]);
});

it.each<[string, Lines, string]>([
  ['the delivery', { delivery: { type: 'delivery_fee' } }, 'La riga di consegna non si toglie da qui.'],
  ['a dish that is paid', { paid: {} }, 'Questa riga è già stata pagata: non si può più cambiare.'],
])('leaves %s in the order', async (_what, lines, text) => {
  const { db, keypad, order, seen } = openKeypad({ pizza: {}, ...lines }, ['pizza', ...Object.keys(lines)]);
  queuePayment(db, 'cash', { mode: 'items', items: [{ orderItemId: 'paid', quantity: 1 }] });
  keypad.erase();
  await settled();
  expect(order()).toHaveLength(2);
  expect(seen.message).toEqual({ kind: 'blocked', text });
});

it('changes a price with the word of whoever may, and asks only for lines that get another one', async () => {
  const lines: Lines = { pizza: {}, beer: { unitPriceCents: 500 } };
  const { db, keypad, type, order, asked, seen, selection } = openKeypad(lines, ['beer', 'pizza'], { mode: 'amount' });
  type('500');
  keypad.confirm();
  await settled();
  expect(asked).toEqual([{ gesture: 'priceChange', subject: 'pizza' }]);
  expect(order()).toEqual(['1 pizza 500', '1 beer 500']);
  expect(queuedInLane(db, 'order').map(({ signerUserId }) => signerUserId)).toEqual(['manager', 'manager']);
  expect([seen.state?.mode, seen.message, selection.get()]).toEqual([null, null, []]);
});

it('keeps what was typed when nobody approves it, and waits for one answer at a time', async () => {
  const answers: ((answer: null) => void)[] = [];
  const approve = () => new Promise<null>((answer) => answers.push(answer));
  const { keypad, type, order, seen } = openKeypad({ pizza: {} }, [], { mode: 'percent', approve });
  type('10');
  keypad.confirm();
  keypad.confirm();
  expect(answers).toHaveLength(1);
  answers[0]!(null);
  await settled();
  expect(order()).toHaveLength(1);
  expect([seen.state, seen.message]).toEqual([expect.objectContaining({ mode: 'percent', digits: '10' }), null]);
});

it('takes a discount off the whole order, and says so when lines are selected', async () => {
  const { keypad, type, order, seen } = openKeypad({ pizza: {} }, ['pizza'], { mode: 'discount' });
  type('150');
  keypad.confirm();
  await settled();
  expect(order()).toEqual(['1 pizza 850', '1 Sconto -150']);
  expect(seen.message).toEqual({ kind: 'done', text: 'Vale su tutto l’ordine, anche con le righe scelte.' });
});

const steak = PRODUCTS.find(({ id }) => id === 'steak')!;
const PRICED_BY_OPTION: CatalogProduct = {
  ...steak,
  priceCents: null,
  modifierGroups: steak.modifierGroups.map((group) => ({ ...group, pricingMode: 'replace' })),
};
const NOT_COUNTED = 'Questa riga non ha una quantità da cambiare: scegli un piatto.';
const PAID = 'Questa riga è già stata pagata: non si può più cambiare.';

it.each<[KeypadHost['mode'], string, Lines, string | null]>([
  ['quantity', '3', { pizza: {}, beer: {} }, null],
  ['quantity', '3', { pizza: {}, off: { type: 'discount', unitPriceCents: -100 } }, NOT_COUNTED],
  ['quantity', '3', { paid: { quantity: 2 } }, PAID],
  ['quantity', '1', { paid: { type: 'cover', quantity: 4 } }, PAID],
  ['quantity', '2', { paid: { type: 'cover', quantity: 4 } }, null],
  ['amount', '900', { course: { type: 'course' } }, 'Questa riga non ha un prezzo da cambiare: scegli un piatto.'],
  [
    'amount',
    '900',
    { steak: { productId: 'steak' } },
    'Il prezzo è quello della scelta sotto: battilo su quella riga.',
  ],
  ['percent', '101', { pizza: {} }, 'La percentuale di sconto deve stare fra 0 e 100.'],
  ['discount', '851', { pizza: {} }, "Lo sconto supera il totale dell'ordine."],
])('under %s, %s on %o is answered with %s', async (mode, digits, lines, text) => {
  const { db, keypad, type, order, seen, asked } = openKeypad(lines, Object.keys(lines), { mode });
  queuePayment(db, 'cash', { mode: 'items', items: [{ orderItemId: 'paid', quantity: 2 }] });
  replaceCatalog(db, 'product', 'trattoria', [{ id: 'steak', payload: PRICED_BY_OPTION }], '');
  const before = order();
  type(digits);
  keypad.confirm();
  await settled();
  expect(seen.message).toEqual(text === null ? null : { kind: 'failed', text });
  expect(seen.state?.mode).toBe(text === null ? null : mode);
  if (text === null) expect(order().every((line) => line.startsWith(`${digits} `))).toBe(true);
  else expect(order()).toEqual(before);
  expect(asked.filter((request) => request?.gesture === 'discount')).toEqual([]);
});

it.each([
  { status: 'fired', typed: '3', sheet: 'out', told: true },
  { status: 'fired', typed: '2', sheet: 'out', told: false },
  { status: 'fired', typed: '1', sheet: 'out', told: true },
  // It comes out with one, but nobody would cook a third.
  { status: 'fired', typed: '1', sheet: 'waiting', told: false },
  { status: 'fired', typed: '3', sheet: 'waiting', told: true },
  { status: 'new', typed: '3', sheet: 'none', told: false },
] as const)('tells that 2 of a $status dish, on a sheet that is $sheet, are not $typed: $told', async (given) => {
  const { status, typed, sheet, told } = given;
  const lines: Lines = { pizza: { status, quantity: 2, primaryDepartmentIds: ['oven'] } };
  const { db, keypad, type, order, seen } = openKeypad(lines, ['pizza'], { mode: 'quantity' });
  if (sheet === 'waiting') {
    const payload = JSON.stringify({ items: [{ lines: [{ id: 'pizza', quantity: 2 }] }] });
    recordJob(db, { id: 'sheet', kind: 'order_ticket', subjectId: 'order', amountCents: null, payload, jobAt: '' });
  }
  type(typed);
  keypad.confirm();
  await settled();
  expect(order()).toEqual([`${typed} pizza 850`]);
  expect(seen.message).toEqual(told ? { kind: 'done', text: expect.stringMatching(/^In cucina/) } : null);
});

it.each<[string, Partial<WorkOrderItem>, string, string | null]>([
  ['less of a dish that was sent', { status: 'fired' }, '1', 'removeFired'],
  ['more of it', { status: 'fired' }, '5', null],
  ['less of a dish that was not', {}, '1', null],
  ['fewer guests', { status: 'fired', type: 'cover' }, '1', null],
])('for %s asks whoever answers for it', async (_what, line, typed, gesture) => {
  const asked: (AuthorizeRequest | null)[] = [];
  const approve: KeypadHost['approve'] = async (request) => {
    asked.push(request);
    return request ? null : { signer: null };
  };
  const { keypad, type, order } = openKeypad({ salad: { quantity: 4, ...line } }, ['salad'], {
    mode: 'quantity',
    approve,
  });
  type(typed);
  keypad.confirm();
  await settled();
  expect(asked).toEqual([gesture && { gesture, subject: 'salad' }]);
  expect(order()).toEqual([`${gesture ? 4 : typed} salad 850`]);
});

it('says why a dish has to stay that a discount needs', async () => {
  const lines: Lines = { pizza: { quantity: 2 }, off: { type: 'discount', unitPriceCents: -1000 } };
  const { keypad, type, order, seen } = openKeypad(lines, ['pizza'], { mode: 'quantity' });
  type('1');
  keypad.confirm();
  await settled();
  expect(order()).toEqual(['2 pizza 850', '1 off -1000']);
  expect(seen.message?.text).toBe('Con questa modifica lo sconto resterebbe senza righe da scontare.');
});

it('changes no price once money was taken, also money that the cloud doesn’t know of', () => {
  const { db, host, keypad, type, seen } = openKeypad({ pizza: {} }, ['pizza'], { mode: 'amount' });
  takePayment(db, 'cash', { amountCents: 100 });
  type('5');
  expect(seen.state).toMatchObject({ canConfirm: false, block: 'order_already_paid' });
  keypad.follow({ ...host, mode: 'quantity' });
  type('5');
  expect(seen.state).toMatchObject({ canConfirm: true, block: null });
});

it.each<{ mode: KeypadHost['mode']; keys?: string; line?: boolean; paid?: boolean; all: RegExp | null; part?: RegExp }>(
  [
    { mode: null, keys: '5', all: null },
    { mode: 'percent', all: null },
    { mode: 'amount', line: true, all: null },
    { mode: 'percent', keys: '5', all: /^«% 5» .*confermalo/, part: /confermalo/ },
    { mode: 'discount', keys: '5', all: /^«− 0,05» .*confermalo/, part: /confermalo/ },
    { mode: 'quantity', keys: '5', line: true, all: /^«× 5» .*confermalo/, part: /confermalo/ },
    { mode: 'amount', keys: '5', line: true, all: /^«€ 0,05» .*confermalo/, part: /confermalo/ },
    { mode: 'quantity', keys: '5', all: null },
    { mode: 'amount', keys: '5', all: /in «Cassa»/ },
    { mode: 'percent', keys: '5', paid: true, all: /tastiera: cancellalo/ },
  ],
)('has money wait for what is typed: %o', ({ mode, keys = '', line = false, paid = false, all, part }) => {
  const { db, host, keypad, seen, type } = openKeypad({ pizza: {} }, line ? ['pizza'] : [], { mode });
  if (paid) takePayment(db, 'payment', { amountCents: 100 });
  type(...keys);
  keypad.follow({ ...host, mode });
  const texts = [true, false].map((takesAll) => unusedTypingText(seen.state!, takesAll));
  expect(texts).toEqual([all, part ?? null].map((text) => text && expect.stringMatching(text)));
});
