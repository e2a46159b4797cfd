/*
 * Gives order tickets to `enqueueTicketJob` and checks the text of the sheets, the jobs for each
 * department and the reasons for refusing. `enqueue` collects the jobs in a list, and `paperOf`
 * decodes them and draws them at 32 columns. Small builders make dishes for the kitchen, drinks
 * for the bar and course markers. By default only the kitchen has a route, so a bar item reaches
 * the paper just when something ties it to the kitchen.
 */
import { expect, it } from 'vitest';
import { decodeEscPos } from '../../../dev/devices/ticket-printer/decode-escpos';
import { drawSheet } from '../../../dev/devices/ticket-printer/draw-sheet';
import type { CatalogPrinter } from '../../store/catalogue/records';
import type { OrderTicketPayload, TicketItem, TicketModifier } from '../../sync/gestures/kitchen/order-ticket';
import type { DeviceJob } from '../device-queue/device-job';
import { enqueueTicketJob, type TicketJobDeps } from './enqueue-ticket-job';

const FIRED = new Date('2026-03-07T20:15+01:00');
/**
 * Two hours and one minute after `FIRED`, which the refusal test expects to be too old.
 */
const TOO_LATE = new Date('2026-03-07T22:16+01:00');
const LINE_WIDTH = 32;

const dish = (name: string, facts: Partial<TicketItem> = {}): TicketItem => ({
  name,
  quantity: 1,
  note: null,
  primaryDepartmentIds: ['kitchen'],
  secondaryDepartmentIds: [],
  modifiers: [],
  ...facts,
});
const drink = (name: string, facts: Partial<TicketItem> = {}) =>
  dish(name, { primaryDepartmentIds: ['bar'], ...facts });
/**
 * A marker belongs to no department; it stands in the list of items as the heading of those that
 * follow it.
 */
const course = (name: string) => dish(name, { courseMarker: true, primaryDepartmentIds: [] });
const modifier = (name: string, facts: Partial<TicketModifier> = {}): TicketModifier => ({
  name,
  quantity: 1,
  ...facts,
});

const TICKET: OrderTicketPayload = {
  dedupKey: 'ticket',
  orderId: 'order',
  firedAt: FIRED.toISOString(),
  tableName: '12',
  items: [dish('Tiramisù')],
};

/**
 * An object is laid over `TICKET` and turned into JSON, which drops fields that are `undefined`.
 * That is how a test takes a field away; a string goes in as it is.
 */
function enqueue(ticket: object | string, deps: Partial<TicketJobDeps> = {}) {
  const jobs: DeviceJob[] = [];
  const answer = enqueueTicketJob(
    {
      queue: { enqueue: (job) => void jobs.push(job) },
      printers: ['pass', 'counter'].map((id) => ({ id, lineWidth: LINE_WIDTH }) as CatalogPrinter),
      routes: [{ printerId: 'pass', departmentId: 'kitchen' }],
      departmentNames: new Map([['kitchen', 'Cucina']]),
      displayNumberOf: () => null,
      now: FIRED,
      // Keeps all items, so what is absent from a sheet was left out because of its department and
      // not by this filter.
      wantedOf: ({ items }) => items,
      isAskedAgain: false,
      ...deps,
    },
    {
      id: 'ticket',
      kind: 'order_ticket',
      subjectId: 'ticket',
      amountCents: null,
      payload: typeof ticket === 'string' ? ticket : JSON.stringify({ ...TICKET, ...ticket }),
      jobAt: FIRED.toISOString(),
      error: null,
    },
  );
  return { answer, jobs };
}

/** The paper as it lies on the pass; a big letter takes two places. */
const paperOf = (ticket: Partial<OrderTicketPayload>, deps?: Partial<TicketJobDeps>) =>
  enqueue(ticket, deps).jobs.map(({ draw }) =>
    decodeEscPos(draw()!)
      .flatMap((sheet) => drawSheet(sheet, LINE_WIDTH, (text, { inverted }) => (inverted ? `>${text}<` : text)))
      .map((line) => line.trimEnd())
      .join('\n')
      .trimEnd(),
  );

it('tells the kitchen what to cook, for which table and how', () => {
  // Only Primi keeps its heading: Antipasti is followed by nothing but a bar drink, and Dolci by
  // nothing at all. The water is there because the kitchen is its secondary department, and it
  // prints small. The Tagliere is a bar dish that comes along for its Focaccia, which the kitchen
  // makes: that modifier is big, while the dish, the olives and the note stay small.
  const items = [
    course('Antipasti'),
    drink('Spritz'),
    course('Primi'),
    dish('Spaghetti alla carbonara', {
      quantity: 12,
      note: 'senza pepe\nallergia alle noci',
      modifiers: [modifier('Guanciale a parte', { quantity: 2 })],
    }),
    drink('Acqua naturale', { quantity: 2, secondaryDepartmentIds: ['kitchen'] }),
    drink('Tagliere', {
      modifiers: [modifier('Focaccia', { primaryDepartmentIds: ['kitchen'] }), modifier('Olive')],
      note: 'al banco',
    }),
    course('Dolci'),
  ];
  // A big letter takes two places, so a line holds 16 of them and the carbonara wraps over three
  // lines. The modifier with quantity 2 is printed twice instead of with a number, and the second
  // line of the note is indented under the first.
  expect(paperOf({ items, floorName: 'Dehors', people: 4 }, { displayNumberOf: () => '128' })).toEqual([
    `
C u c i n a
                07-03-2026 20:15
--------------------------------
              1 2
             n. 128
             Dehors
--------------------------------

 - - - -   P r i m i   - - - -

1 2     S p a g h e t t i
      a l l a
      c a r b o n a r a
      G u a n c i a l e   a
      p a r t e
      G u a n c i a l e   a
      p a r t e
      *   s e n z a   p e p e
          a l l e r g i a
          a l l e   n o c i
2  Acqua naturale
1  Tagliere
    F o c a c c i a
   Olive
   * al banco
--------------------------------
Coperti 4`.trimStart(),
  ]);
});

// The delivery is for the day after `FIRED`, so weekday and day stand before the hour, and the
// missing postal code leaves no gap in the address. Takeaway orders without a `pickupAt` show the
// time of firing, 20:15. The reprint has both a name and the number 30 and prints the name; the
// correction has no name, so number 31 takes its place. Where a channel is set, the table of
// `TICKET` is not printed.
it.each<{ sheet: string; facts: Partial<OrderTicketPayload>; displayNumber?: string; paper: string }>([
  {
    sheet: 'a delivery of another day',
    facts: {
      channel: 'delivery',
      pickupAt: '2026-03-08T09:05+01:00',
      customerName: 'Rossi',
      deliveryAddress: { street: 'Via Roma', houseNumber: '3', postalCode: null, city: 'Bari' },
    },
    paper: `
--------------------------------
 D O M I C I L I O   -   d o m
         8   0 9 : 0 5
           R o s s i
        Via Roma 3, Bari
--------------------------------
1     T i r a m i s u
--------------------------------`,
  },
  {
    sheet: 'a course call',
    facts: { kind: 'course', courseName: 'Dolci' },
    paper: `
--------------------------------
              1 2
           ore 20:15
--------------------------------
   V a i   c o n   D o l c i
--------------------------------
1     T i r a m i s u`,
  },
  {
    sheet: 'a reprint',
    facts: { kind: 'reprint', channel: 'takeaway', customerName: 'Rossi', people: 4 },
    displayNumber: '30',
    paper: `
 A S P O R T O   -   2 0 : 1 5
           R o s s i
--------------------------------
      >  R I S T A M P A   <

--------------------------------
1     T i r a m i s u`,
  },
  {
    sheet: 'a correction for somebody who gave no name',
    facts: { kind: 'correction', channel: 'takeaway' },
    displayNumber: '31',
    paper: `
 A S P O R T O   -   2 0 : 1 5
             n. 31
--------------------------------
    >  C O R R E Z I O N E   <

--------------------------------
1     T i r a m i s u`,
  },
])('prints $sheet', ({ facts, paper, displayNumber = null }) => {
  // The department and the time of firing head all four sheets alike, so the table holds only what
  // comes below them.
  expect(paperOf(facts, { displayNumberOf: () => displayNumber })).toEqual([
    `C u c i n a\n                07-03-2026 20:15${paper}`,
  ]);
});

it('prints each department its sheet, as often as its route says', () => {
  const { answer, jobs } = enqueue(
    {
      items: [
        dish('Tiramisù'),
        drink('Spritz', { secondaryDepartmentIds: ['pastry'] }),
        drink('Acqua'),
        drink('Caffè', { primaryDepartmentIds: ['roastery'] }),
      ],
    },
    {
      routes: [
        { printerId: 'pass', departmentId: 'kitchen', copies: 2 },
        { printerId: 'pass', departmentId: 'kitchen' },
        { printerId: 'pass', departmentId: 'bar', copies: 0 },
        { printerId: 'sold', departmentId: 'bar' },
        { printerId: 'counter', departmentId: 'pastry' },
      ],
    },
  );
  // Departments that cannot be served are counted in the answer and do not keep the others from
  // printing.
  expect(answer).toEqual({ status: 'queued', unaddressable: 2 });
  // The kitchen gets two sheets from `copies: 2`, and its second route to the same printer adds
  // none. The bar gets one in spite of `copies: 0`, and its label ends at the table because
  // `departmentNames` holds only the kitchen. The counter prints nothing: the pastry is merely a
  // secondary department of the Spritz, and no item has it as a primary one.
  expect(jobs.map(({ printer, label }) => `${printer.id}: ${label}`)).toEqual([
    'pass: Comanda · 12 · Cucina',
    'pass: Comanda · 12 · Cucina',
    'pass: Comanda · 12',
  ]);
});

it('prints a forgotten sheet that somebody still wants', () => {
  // Without the flag the same ticket at the same hour is refused as `too_old`.
  expect(enqueue({}, { now: TOO_LATE, isAskedAgain: true }).jobs).toHaveLength(1);
});

// A note of `null` is valid, as `dish` shows, but a note that is absent spoils the whole ticket,
// and so does one modifier without a name.
it.each<{ why: string; ticket?: object | string; deps?: Partial<TicketJobDeps>; reason: string }>([
  { why: 'no JSON', ticket: '{', reason: 'bad_payload' },
  { why: 'no items', ticket: { items: undefined }, reason: 'bad_payload' },
  { why: 'a dish without its note', ticket: { items: [dish('Pizza', { note: undefined })] }, reason: 'bad_payload' },
  {
    why: 'a nameless modifier',
    ticket: { items: [dish('Pizza', { modifiers: [{ quantity: 1 } as TicketModifier] })] },
    reason: 'bad_payload',
  },
  { why: 'a forgotten sheet', deps: { now: TOO_LATE }, reason: 'too_old' },
  { why: 'a till without printers', deps: { routes: [] }, reason: 'no_printer' },
])('refuses $why', ({ ticket = {}, deps, reason }) => {
  const { answer, jobs } = enqueue(ticket, deps);
  expect(answer).toEqual({ status: 'refused', reason });
  // No sheet may have been queued before the refusal.
  expect(jobs).toEqual([]);
});
