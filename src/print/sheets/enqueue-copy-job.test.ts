/*
 * Gives ledger entries straight to `enqueueCopyJob` and looks at its answer and at the jobs it
 * puts on a fake queue. The bytes of the jobs are decoded and drawn as text, so the expected
 * sheets can be read as pictures of the paper at a given line width. `enqueue` supplies
 * dependencies that work, and a test replaces just those it is about. After the sheets come the
 * drawer, the number of copies and the refusals.
 */
import { expect, it } from 'vitest';
import { decodeEscPos } from '../../../dev/devices/ticket-printer/decode-escpos';
import { drawSheet } from '../../../dev/devices/ticket-printer/draw-sheet';
import { copyPayloadOf } from '../../printers/copies/copy-payload';
import type { CopyCustomer, CopyLine, CourtesyCopyRequest } from '../../printers/copies/copy-request';
import type { CatalogDepartment, CatalogPrinter } from '../../store/catalogue/records';
import type { DeviceJob } from '../device-queue/device-job';
import { enqueueCopyJob, type CopyJobDeps } from './enqueue-copy-job';

const ASKED = new Date('2026-03-07T20:15:09+01:00');
/**
 * Two hours and 51 seconds after `ASKED`, which the refusal test expects to be too old.
 */
const TOO_LATE = new Date('2026-03-07T22:16+01:00');

/**
 * The lines add up to the total: 500 + 650 + 10,000 − 300 = 10,850 cents. `grossCents` is the
 * price of the whole line, so two Coperto at 500 print as 5.00 and not 10.00. `vatRate` counts
 * hundredths of a percent, so 550 prints as 5.5%. The discount has no rate, and its place in the
 * IVA column stays empty.
 */
const PREBILL: CourtesyCopyRequest = {
  kind: 'prebill',
  subjectId: 'order',
  at: ASKED.toISOString(),
  locationName: 'Porto Antico',
  emitter: {
    businessName: 'Levante srl',
    vatNumber: '01234567890',
    legalStreet: 'Via Roma',
    legalHouseNumber: '3',
    legalPostalCode: '16100',
    legalCity: 'Genova',
    legalProvince: null,
  },
  terminalName: 'Cassa sala',
  lines: [
    { description: 'Coperto', quantity: 2, grossCents: 500, vatRate: 1000 },
    { description: 'Trofie al pesto con fagiolini e patate', quantity: 0.5, grossCents: 650, vatRate: 550 },
    { description: 'Menù da 100 €', quantity: 1, grossCents: 10_000, vatRate: 1000 },
    { description: 'Sconto', quantity: 1, grossCents: -300 },
  ],
  totalCents: 10_850,
  vatCents: 970,
  serverPaymentId: null,
};

const printer = (id: string, facts: Partial<CatalogPrinter> = {}) =>
  ({ id, connectionType: 'ip', lineWidth: 32, autoOpenDrawer: true, ...facts }) as CatalogPrinter;

/**
 * A string goes in as the raw payload, which lets a test pass broken JSON. An object is laid over
 * `PREBILL` and goes through `copyPayloadOf`, as `printCopy` does with a request.
 */
function enqueue(copy: Partial<CourtesyCopyRequest> | string, deps: Partial<CopyJobDeps> = {}) {
  const jobs: DeviceJob[] = [];
  // No department is made for gift cards: their sheet must find its printer through `prebill`.
  const departments = (['receipt_copy', 'invoice_copy', 'prebill'] as const).map((systemType): CatalogDepartment => ({
    id: systemType,
    name: systemType,
    systemType,
  }));
  const answer = enqueueCopyJob(
    {
      queue: { enqueue: (job) => void jobs.push(job) },
      printers: [printer('counter')],
      routes: departments.map(({ id: departmentId }) => ({ printerId: 'counter', departmentId })),
      departments,
      now: ASKED,
      isAskedAgain: false,
      ...deps,
    },
    {
      id: 'copy',
      kind: 'courtesy_copy',
      subjectId: 'copy',
      amountCents: null,
      payload: typeof copy === 'string' ? copy : JSON.stringify(copyPayloadOf({ ...PREBILL, ...copy })),
      jobAt: ASKED.toISOString(),
      error: null,
    },
  );
  // Each job is drawn by itself, so an entry with two copies yields its sheets twice, and a
  // refused one yields none.
  const sheets = jobs.flatMap(({ draw }) => decodeEscPos(draw()!));
  return { answer, jobs, sheets };
}

/** The paper as the guest reads it; a letter of double width takes two places. */
const paperOf = (copy: Partial<CourtesyCopyRequest>, lineWidth: number) =>
  enqueue(copy, { printers: [printer('counter', { lineWidth, autoOpenDrawer: false })] })
    .sheets.flatMap((sheet) => drawSheet(sheet, lineWidth, (text, { inverted }) => (inverted ? `>${text}<` : text)))
    .map((line) => line.trimEnd())
    .join('\n')
    .trim();

/**
 * Reduces the pre-bill to its frame, so that a sheet shows little beyond what its own case adds.
 * With `emitter` null the head falls back to the name of the location.
 */
const SHORT = { emitter: null, terminalName: null, vatCents: null, lines: [], totalCents: 1220 };
/**
 * Gross is taxable amount plus tax: 1000 + 220 = 1220 here and 212 + 8 = 220 for the bread. The
 * invoice below lists the wine twice, so its total is 1220 + 220 + 1220 = 2660. Its summary adds
 * up by rate, the lowest first: 2.12 and 0.08 at 4%, then 20.00 and 4.40 at 22%.
 */
const WINE = { description: 'Vino', quantity: 1, vatRate: 2200, grossCents: 1220, taxableCents: 1000, vatCents: 220 };
const BREAD = { description: 'Pane', quantity: 1, vatRate: 400, grossCents: 220, taxableCents: 212, vatCents: 8 };

// Letters set apart by spaces are of double width. Long descriptions wrap inside their own column,
// accents are dropped and the euro sign becomes EUR. What is left to pay is the total less what is
// paid: 12.20 − 10.00 = 2.20. The payment id is escaped in the link, `a/b` as `a%2Fb`; the invoice
// has no id, so it prints a note that the document can be seen online later. The gift card expires
// at midnight as 2027 begins, so the paper names 31/12/2026 as its last day, and its code is
// regrouped in fours while the QR keeps it as given.
it.each<{ sheet: string; lineWidth: number; copy: Partial<CourtesyCopyRequest>; paper: string }>([
  {
    sheet: 'a pre-bill',
    lineWidth: 32,
    copy: {},
    paper: `
L e v a n t e   s r l
          Via Roma, 3
          16100 Genova
          01234567890

Cassa: Cassa sala
Descrizione         IVA     Euro
2 X Coperto         10%     5.00
0.5 X Trofie al     5.5%    6.50
pesto con
fagiolini e patate
1 X Menu da 100     10%   100.00
EUR
1 X Sconto                 -3.00

T O T A L E               108.50
D I   C U I   I V A         9.70

      07-03-2026 20:15:09`,
  },
  {
    sheet: 'the pre-bill of a delivery note',
    lineWidth: 48,
    copy: { deliveryNote: true, emitter: null },
    paper: `
P o r t o   A n t i c o

Cassa: Cassa sala
Descrizione                      IVA        Euro
2 X Coperto                      10%        5.00
0.5 X Trofie al pesto con        5.5%       6.50
fagiolini e patate
1 X Menu da 100 EUR              10%      100.00
1 X Sconto                                 -3.00

T O T A L E                               108.50
D I   C U I   I V A                         9.70

              07-03-2026 20:15:09

  Documento non fiscale. Scontrino non emesso:
operazione documentata da DDT, fattura differita
 a seguire. Il numero del DDT e sul documento.`,
  },
  {
    sheet: 'a pre-bill of which some is paid',
    lineWidth: 32,
    copy: { ...SHORT, paidCents: 1000 },
    paper: `
P o r t o   A n t i c o

Descrizione          IVA    Euro

T O T A L E                12.20
G I A   P A G A T O        10.00
D A   P A G A R E           2.20

      07-03-2026 20:15:09`,
  },
  {
    sheet: 'the copy of a receipt',
    lineWidth: 32,
    copy: { ...SHORT, kind: 'receipt_copy', paymentMethod: 'card', cardAuthCode: '0042', serverPaymentId: 'a/b' },
    paper: `
P o r t o   A n t i c o

Descrizione          IVA    Euro

T O T A L E                12.20

      07-03-2026 20:15:09

Pagamento: Carta di credit 12.20
PAGAMENTO CARTA - aut. 0042

   Scansiona e scopri il tuo
      scontrino in formato
          elettronico!
[QR https://app.dev.brimel.test/
payment/a%2Fb]
     Documento NON fiscale
   La presente come copia del
 documento commerciale. I dati
sono stati trasmessi all'Agenzia
  delle Entrate ai sensi della
       normativa vigente.`,
  },
  {
    sheet: 'the copy of an invoice that the cloud has not seen',
    lineWidth: 32,
    copy: {
      ...SHORT,
      kind: 'invoice_copy',
      customer: { firstName: 'Ada', lastName: 'Rossi', fiscalCode: 'RSSDAA80A41D969X' } as CopyCustomer,
      invoiceLines: [WINE, BREAD, WINE],
      totalCents: 2660,
    },
    paper: `
C O P I A   D E L L A
         F A T T U R A

    P o r t o   A n t i c o
C l i e n t e :
Ada Rossi

C.F. RSSDAA80A41D969X

Descrizione          IVA    Euro
1 X Vino             22%   12.20
1 X Pane             4%     2.20
1 X Vino             22%   12.20

T O T A L E                26.60

Aliquota:                     4%
Imponibile:                 2.12
Imposta:                    0.08
Aliquota:                    22%
Imponibile:                20.00
Imposta:                    4.40

      07-03-2026 20:15:09

 Il documento sara consultabile
   online quando questa cassa
       tornera in linea.

     Documento NON fiscale
La presente come promemoria per
  la generazione del file XML
 FIRMATO ed INVIATO secondo la
 legislazione Italiana vigente.`,
  },
  {
    sheet: 'a gift card',
    lineWidth: 32,
    copy: {
      ...SHORT,
      kind: 'gift_card',
      giftCard: { code: 'abcd-efghij', expiresAt: '2027-01-01T00:00+01:00' },
    },
    paper: `
Porto Antico

           GIFT CARD
           1 2 , 2 0

             Codice
          ABCD-EFGH-IJ
   Valida fino al 31/12/2026
--------------------------------
--------------------------------
  > Non e un documento fiscale <

  [QR abcd-efghij]abcd-efghij`,
  },
])('prints $sheet', ({ lineWidth, copy, paper }) => {
  // Both sides are trimmed at their ends, so the indent of the first line is not compared, while
  // the indents of the later lines are.
  expect(paperOf(copy, lineWidth)).toBe(paper.trim());
});

// The request asks for the drawer in all three cases, so the printer alone decides. The built-in
// one keeps `autoOpenDrawer` on from the default, which shows that its connection type is enough
// to leave the drawer shut.
it.each<{ where: string; facts: Partial<CatalogPrinter>; opens: boolean }>([
  { where: 'a printer with a drawer', facts: {}, opens: true },
  { where: 'a printer without one', facts: { autoOpenDrawer: false }, opens: false },
  { where: 'the built-in printer', facts: { connectionType: 'sunmi_internal' }, opens: false },
])('opens the drawer of $where: $opens', ({ facts, opens }) => {
  const { sheets } = enqueue({ cashDrawer: true }, { printers: [printer('counter', facts)] });
  expect(sheets.some(({ drawerOpened }) => drawerOpened)).toBe(opens);
});

it('prints as many as the route says, and also late when somebody still wants them', () => {
  // At this age the copy would be refused without `isAskedAgain`, so two jobs show that both the
  // flag and the count of the route are obeyed.
  const routes = [{ printerId: 'counter', departmentId: 'prebill', copies: 2 }];
  expect(enqueue({}, { routes, now: TOO_LATE, isAskedAgain: true }).jobs).toHaveLength(2);
});

// `toString` is a name that plain objects inherit, so a check that merely looks the kind up in an
// object would let it through. In the last two cases a missing route and a route to an unknown
// printer end in the same reason.
it.each<{ why: string; copy?: Partial<CourtesyCopyRequest> | string; deps?: Partial<CopyJobDeps>; reason: string }>([
  { why: 'no JSON', copy: '{', reason: 'bad_payload' },
  { why: 'an unknown kind', copy: { kind: 'toString' as 'prebill' }, reason: 'bad_payload' },
  { why: 'a line without its price', copy: { lines: [{ description: 'Vino' } as CopyLine] }, reason: 'bad_payload' },
  { why: 'a forgotten copy', deps: { now: TOO_LATE }, reason: 'too_old' },
  { why: 'a till without a printer for it', deps: { routes: [] }, reason: 'no_copy_route' },
  { why: 'a printer that is gone', deps: { printers: [] }, reason: 'no_copy_route' },
])('refuses $why', ({ copy = {}, deps, reason }) => {
  const { answer, jobs } = enqueue(copy, deps);
  expect(answer).toEqual({ status: 'refused', reason });
  // The answer alone is not enough: a refused entry must not have put even one sheet on the queue.
  expect(jobs).toEqual([]);
});
