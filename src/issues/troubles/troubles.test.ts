/*
 * Plays a house of two tills and a handheld on one simulated timeline, against a demo cloud, and
 * checks which device tells of which trouble and for how long. openHouse builds the devices, each
 * with its own database, and carries messages between them. A test puts a fault into a database,
 * lets time pass, and has told read every board. Boards and link states are reached without naming
 * a device, so whatever touches them runs through as, in the name of one device. What as schedules
 * waits until pass moves the timeline on.
 */
import { beforeAll, expect, it, vi } from 'vitest';
import { createCloud } from '../../../dev/cloud/cloud';
import { osteria } from '../../../dev/cloud/demo/osteria';
import { executorAs } from '../../../dev/cloud/executor-as';
import { graphqlExecutor } from '../../api/execute-graphql';
import type { GraphqlExecutor } from '../../api/graphql-executor';
import { operationText } from '../../api/operation-text';
import { MeDocument } from '../../api/operations/tills/identity';
import type { ServerReceipt } from '../../api/operations/payments/receipts';
import { createTimeline, HOUSE_CLOCK, MINUTE, SECOND, type Actor } from '../../../dev/soak/clockwork/timeline';
import { troubleText, type TroubleKind } from '../../domain/troubles/trouble';
import {
  hearTroubles,
  noteSeen,
  seenForMother,
  troubleBoard,
  troublesForHandhelds,
  troublesForTills,
} from '../../links/troubles/trouble-board';
import type { HeldUp } from '../../print/device-queue/print-queue';
import { ledgerMarkCompletedByServer } from '../../print/ledger/ledger-moves';
import { recordJob } from '../../print/ledger/record-job';
import { learnPayments } from '../../register/screen/learn-payments';
import { syncCatalog } from '../../store/catalogue/download/sync-catalog';
import { openTillDb } from '../../store/db/open-till';
import type { LocalDb } from '../../store/local-db';
import { addItem, addOrder } from '../../store/orders/order-fixtures';
import { readOrder } from '../../store/orders/work-order';
import { takePayment } from '../../store/payments/payment-fixtures';
import { writeSessionChoice } from '../../store/settings/session-choice';
import { SETTING_KEYS } from '../../store/settings/setting-keys';
import { writeSetting } from '../../store/settings/settings';
import { setLinkState } from '../../sync/link-state';
import { queued } from '../../sync/outbox/queue/outbox-fixture';
import { noteOutcomeFacts } from '../../sync/outbox/queue/unseen-outcomes';
import { startIssueReporting, talkWithOffice } from '../reporting/issue-reporting';
import { watchTroubles } from './watch-troubles';

/**
 * The same order lies in all three databases, so one trouble can be looked for on each device by
 * this id.
 */
const ORDER = 'order of table 4';
/**
 * Terminal of the counter and also of the waiter's handheld. A trouble that concerns this id
 * therefore calls the waiter too, since callsFor compares it with the selected terminal.
 */
const COUNTER = 'porto-cassa-1';
const BAR = 'porto-cassa-2';

type DeviceName = 'counter' | 'bar' | 'waiter';

/** A counter that prints for everybody, a second till, and a waiter with a handheld of the counter. */
async function openHouse() {
  const cloud = createCloud(osteria());
  // Handed out by reference: what a test pushes here later is in the next answer about receipts.
  const printedElsewhere: Partial<ServerReceipt>[] = [];
  const asked: string[] = [];
  const answering = executorAs(cloud, 'marta', {
    PosReceiptsByPayments: () => ({ receiptsByPayments: printedElsewhere }),
  });
  // Notes the name of each operation before it passes it on, so that tests can count what the
  // devices ask.
  const executor: GraphqlExecutor = {
    execute(document, ...said) {
      // Takes the second word of the operation, so "query PosIotAccess" gives PosIotAccess. An
      // operation without a name would throw here.
      asked.push(/\w+ (\w+)/.exec(operationText(document))![1]!);
      return answering.execute(document, ...said);
    },
  };
  // Code that imports the shared executor, instead of being given one, is recorded and answered in
  // the same way.
  vi.spyOn(graphqlExecutor, 'execute').mockImplementation(executor.execute);
  // 20:00 UTC is 21:00 on the clock of the house, which is the hour that the twiceIssued text
  // expects.
  const timeline = createTimeline(Date.parse('2026-03-01T20:00:00.000Z'));

  async function device(name: DeviceName, terminalId: string) {
    const db = openTillDb(':memory:');
    await syncCatalog(executor, db, 'porto');
    writeSessionChoice(db, {
      locationId: 'porto',
      terminalId,
      menuId: 'menu',
      mode: name === 'waiter' ? 'handheld' : 'till',
    });
    // The operator is called like the device, so a command with actor_user_id 'waiter' concerns
    // whoever holds the handheld.
    writeSetting(db, SETTING_KEYS.operatorUserId, name);
    addOrder(db, ORDER, {
      locationId: 'porto',
      tableId: 'porto-tavolo-4',
      serverUpdatedAt: '2026-03-01T19:00:00.000Z',
    });
    // The clock of the bar is three hours off, so a trouble that trusted the clock of the device
    // would show up wrongly there.
    return {
      db,
      actor: { name, clockOffMs: name === 'bar' ? 3 * 3_600_000 : 0 } as Actor,
      heldUp: new Map<string, HeldUp>(),
    };
  }
  const devices = {
    counter: await device('counter', COUNTER),
    bar: await device('bar', BAR),
    waiter: await device('waiter', COUNTER),
  };
  // Downloading the catalogues has asked the cloud too. The array is emptied in place, because the
  // executor goes on pushing into this very one.
  asked.length = 0;
  const { waiter } = devices;
  // What ends the present run of each device; open calls it before it starts the next one.
  const closing: Partial<Record<DeviceName, () => void>> = {};
  const engine = { clearLastError() {}, kick() {} };
  // Schedules the deed with no delay and doesn't run it yet: nothing has happened until the
  // timeline is run.
  const as = (name: DeviceName, deed: () => unknown) => timeline.after(0, devices[name].actor, deed);
  // A copy, as a real message would be. callsFor looks a trouble up in here by identity, so a
  // shared object could pass for one that the device found by itself.
  const overWire = <Message>(message: Message): Message => JSON.parse(JSON.stringify(message)) as Message;

  return {
    devices,
    printedElsewhere,
    as,
    /** What the devices ask the cloud, by name. */
    asked,
    /** The counter is off. */
    isCounterOff: false,
    /** The waiter is too far away from the counter. */
    isWaiterOutside: false,

    /** Again, it is a restart. */
    open(name: DeviceName): void {
      const { db, heldUp } = devices[name];
      // Answers with the live map of the device, so a sheet that a test holds up later is seen at
      // the next look.
      const stack = { fiscalTrouble: () => null, queue: { heldUp: () => heldUp } };
      const printing = name === 'waiter' ? null : ({ db, stack } as never);
      const tellTills = async () => {
        const troubles = overWire(troublesForTills());
        // The counter is the hub: what it finds goes to the bar as heard from 'hub'. From the
        // other two this goes nowhere, so their troubles reach the others by the cloud or not at
        // all.
        if (name === 'counter') as('bar', () => hearTroubles('hub', troubles));
      };
      const watched = { db, locationId: 'porto', executor, printing: () => printing, tellTills };
      as(name, () => {
        // Ends the former run first, or two watchers would write to the same board.
        closing[name]?.();
        const stopWatching = watchTroubles(watched);
        const report = () => talkWithOffice(executor, db, engine);
        const stopReporting = startIssueReporting({ report, onForeground: () => () => {} });
        closing[name] = () => {
          stopWatching();
          stopReporting();
        };
      });
    },

    start(): void {
      for (const name of Object.keys(devices) as DeviceName[]) this.open(name);
      const claim = { deviceId: 'counter', deviceLabel: 'Cassa', claimedAt: '', lastUsedAt: '' };
      // The counter holds the terminal that the handheld has selected as well. Asking for broker
      // access, the handheld is refused with the holder, and mother-silence reads from that when
      // the counter was last heard.
      cloud.state.terminals.put({ ...cloud.state.terminals.get(COUNTER)!, claim });
      const pull = () => {
        const headers = { 'x-terminal-id': COUNTER };
        // Goes by answering and not by the recording executor, so the counter's regular call
        // doesn't count among what was asked. When the counter is off the call is left out but the
        // round goes on.
        if (!this.isCounterOff) void answering.execute(MeDocument, undefined, { headers });
        timeline.after(2 * MINUTE, HOUSE_CLOCK, pull);
      };
      timeline.after(0, HOUSE_CLOCK, pull);
      const ping = () => {
        if (!this.isCounterOff && !this.isWaiterOutside) {
          // Read in the name of the waiter, whose actor runs the ping. The counter takes note of
          // what was seen before it answers, so its answer can already take that into account.
          const seen = overWire(seenForMother());
          as('counter', () => {
            noteSeen(seen);
            const troubles = overWire(troublesForHandhelds());
            as('waiter', () => hearTroubles('mother', troubles));
          });
        }
        // Outside the condition, so the rounds go on while the waiter is away or the counter is
        // off.
        timeline.after(5 * SECOND, waiter.actor, ping);
      };
      as('waiter', () => {
        setLinkState('mother');
        ping();
      });
    },

    pass: (ms: number) => timeline.ruling(() => timeline.runUntil(timeline.now() + ms)),
    ruling: timeline.ruling,

    /** Who reads it in the pill, and who on the order's own page. */
    async told(kind: TroubleKind) {
      // The pill is read from calls and the order page from known, there for this order alone.
      // Texts are a set, since several devices may say the same sentence.
      const told = { pill: [] as string[], order: [] as string[], texts: new Set<string>() };
      for (const name of Object.keys(devices) as DeviceName[]) {
        as(name, () => {
          const { known, calls } = troubleBoard().get();
          const isMeant = (trouble: { kind: string }) => trouble.kind === kind;
          if (calls.some(isMeant)) told.pill.push(name);
          if (known.some((trouble) => isMeant(trouble) && trouble.orderId === ORDER)) told.order.push(name);
          for (const trouble of known.filter(isMeant)) told.texts.add(troubleText(trouble));
        });
      }
      // The three readings are just scheduled so far; without this the result would come back
      // empty.
      await this.pass(0);
      return { ...told, texts: [...told.texts] };
    },
  };
}

type House = Awaited<ReturnType<typeof openHouse>>;

/**
 * A sheet for the kitchen with two Polpo, left in the ledger as recorded. Its age goes by jobAt,
 * which a test may set to an earlier day.
 */
const sheet = (db: LocalDb, jobAt = '2026-03-01T20:00:00.000Z') =>
  recordJob(db, {
    id: 'sheet',
    kind: 'order_ticket',
    subjectId: 'sheet',
    amountCents: null,
    payload: JSON.stringify({
      dedupKey: 'sheet',
      orderId: ORDER,
      tableName: '4',
      firedAt: '2026-03-01T20:00:00.000Z',
      items: [
        {
          name: 'Polpo',
          quantity: 2,
          note: null,
          primaryDepartmentIds: ['kitchen'],
          secondaryDepartmentIds: [],
          modifiers: [],
        },
      ],
    }),
    jobAt,
  });

const everybody = ['counter', 'bar', 'waiter'];

/**
 * One fault and who has to hear of it. Device names stand in the order counter, bar, waiter,
 * because told goes through them in that order and the arrays are compared as they are.
 */
interface Case {
  /**
   * Runs in the name of the counter, even where it writes into the database of another device.
   */
  happens(house: House): void;
  /**
   * Leaves room for a look every two seconds and a round of the handheld every five, one after the
   * other.
   */
  withinSeconds: number;
  /** Whom it calls; the till that asks about it among its own prints, cards and gestures has an alert for that. */
  pill: readonly string[];
  /**
   * Who has it among the known troubles of this order. Whoever is in the pill is here too, since
   * calls are picked from known.
   */
  order: readonly string[];
  text: RegExp;
  /** What puts an end to it; without it somebody at the handheld sees to it. */
  ends?(house: House): void;
}

/**
 * Keyed by TroubleKind, so a new kind doesn't compile until it has a case here.
 */
const CASES: Record<TroubleKind, Case> = {
  payment: {
    // A charge of 1200 cents with unknown outcome gives "€12,00" in the text. It calls nobody:
    // payments are told on the page of the order.
    happens: ({ devices: { counter } }) =>
      counter.db.run(
        `INSERT INTO card_tx (id, pos_id, kind, amount_cents, order_id, state, unknown_reason, started_at, updated_at)
          VALUES ('charge', 'pos', 'payment', 1200, ?, 'unknown', 'connection_lost', '2026-03-01T20:00:00.000Z', '')`,
        [ORDER],
      ),
    withinSeconds: 20,
    pill: [],
    order: everybody,
    text: /^Tavolo 4: una carta di €12,00 può aver già pagato/,
    ends: ({ devices: { counter } }) => counter.db.run(`UPDATE card_tx SET state = 'declined'`),
  },
  sheet: {
    // The counter isn't in the pill, because it asks about the sheet among its own prints. The
    // reason and the printer in heldUp give the end of the text.
    happens({ devices: { counter } }) {
      sheet(counter.db);
      counter.heldUp.set('sheet', { reason: 'out_of_paper', printer: 'Cucina' });
    },
    withinSeconds: 15,
    pill: ['bar', 'waiter'],
    order: everybody,
    text: /^Tavolo 4: 2 Polpo: la comanda forse non è uscita\. Chiedi in cucina se l’hanno\. La stampante «Cucina» è senza carta/,
    ends({ devices: { counter } }) {
      counter.heldUp.clear();
      counter.db.run(`UPDATE print_ledger SET status = 'completed'`);
    },
  },
  receipt: {
    happens({ devices: { counter, bar } }) {
      const payload = JSON.stringify({ action: 'print_receipt', paymentTerminalId: BAR });
      recordJob(counter.db, {
        id: 'paid',
        kind: 'receipt',
        subjectId: 'paid',
        amountCents: 2800,
        payload,
        jobAt: '2026-03-01T20:00:00.000Z',
      });
      counter.db.run(`UPDATE print_ledger SET status = 'needs_check', printer_id = 'porto-rt'`);
      // Just the bar knows the payment. The counter prints the receipt without knowing its order,
      // and passes the trouble on with no orderId; the bar finds the order through its own
      // payment. The waiter hears it as well, but it concerns neither that terminal nor that
      // operator.
      takePayment(bar.db, 'paid', { orderId: ORDER });
    },
    withinSeconds: 15,
    pill: ['bar'],
    order: ['bar'],
    text: /^Tavolo 4: scontrino di €28,00, non si sa se è uscito\. Guarda la stampante «.+»\.$/,
    ends: ({ devices: { counter } }) => counter.db.run(`UPDATE print_ledger SET status = 'completed'`),
  },
  twiceIssued: {
    happens({ devices: { counter } }) {
      for (const id of ['before', 'paid']) {
        const receipt = { kind: 'receipt', subjectId: id, amountCents: 2800, payload: '{}' } as const;
        recordJob(counter.db, { id, ...receipt, jobAt: '2026-03-01T20:00:00.000Z' });
      }
      // Touches both rows, so it has to come before the next update, which settles 'before' alone.
      counter.db.run(`UPDATE print_ledger SET printer_id = 'porto-rt', status = 'needs_check'`);
      counter.db.run(`UPDATE print_ledger SET status = 'completed', printer_serial = 'RT1' WHERE id = 'before'`);
      takePayment(counter.db, 'paid', { orderId: ORDER });
      // The printer porto-rt is known by serial RT1 from the receipt before. The server now says
      // that this one was issued by RT2, while it was still in doubt here, so it may exist twice.
      ledgerMarkCompletedByServer(counter.db, 'paid', 'issued', { printerSerialNumber: 'RT2' });
    },
    withinSeconds: 15,
    pill: ['counter', 'waiter'],
    order: ['counter', 'waiter'],
    text: /^Tavolo 4: scontrino di €28,00, non si sa se è uscito\. Guarda la stampante «.+»\. Intanto .* anche lì \(21:00\), annulla quello\.$/,
  },
  unprinted: {
    // The text told is the last_error of the command. It stays with the waiter, on whose device
    // the command was queued.
    happens: ({ devices: { waiter } }) =>
      waiter.db.run(`UPDATE outbox_command SET last_error = 'Nessuna stampante.' WHERE id = ?`, [
        queued(waiter.db, ORDER, { kind: 'submitOrder', state: 'done', rule: 'lan_print_notice' }),
      ]),
    withinSeconds: 15,
    pill: ['waiter'],
    order: ['waiter'],
    text: /^Tavolo 4: Nessuna stampante\.$/,
  },
  lateDishes: {
    // The facts noted beside the command make the text: 260 cents become "€2,60".
    happens({ devices: { counter } }) {
      const id = queued(counter.db, ORDER, { state: 'discarded', rule: 'order_not_open' });
      noteOutcomeFacts(counter.db, id, { what: '2 Caffè', lineId: 'coffee', cents: 260 });
    },
    withinSeconds: 15,
    pill: ['counter', 'waiter'],
    order: ['counter', 'waiter'],
    text: /^Tavolo 4: 2 Caffè, €2,60: su nessun conto\. In cucina non è uscito nessun foglio\.$/,
  },
  unpaidBill: {
    happens({ devices: { counter } }) {
      const id = queued(counter.db, ORDER, { kind: 'closeOrder', state: 'done', rule: 'order_not_paid' });
      noteOutcomeFacts(counter.db, id, { cents: 1400 });
    },
    withinSeconds: 15,
    pill: ['counter', 'waiter'],
    order: ['counter', 'waiter'],
    text: /^Tavolo 4: mancano €14,00\./,
  },
  refused: {
    happens({ devices: { counter } }) {
      const variables = { tableId: 'porto-tavolo-5' };
      const id = queued(counter.db, ORDER, {
        kind: 'moveOrderToTable',
        state: 'discarded',
        rule: 'table_occupied',
        variables,
      });
      // Queued on the counter, but by the operator of the handheld, so both are called: one found
      // it, the other is concerned.
      counter.db.run(`UPDATE outbox_command SET actor_user_id = 'waiter' WHERE id = ?`, [id]);
    },
    withinSeconds: 15,
    pill: ['counter', 'waiter'],
    order: ['counter', 'waiter'],
    text: /^Tavolo 4: Il tavolo 5 era già occupato: l’ordine è rimasto dov’era\.$/,
  },
  stuck: {
    // The counter knows of it but isn't called, since a stuck command is asked about beside its
    // sync icon. The waiter is called as the operator who gave it.
    happens({ devices: { counter } }) {
      const id = queued(counter.db, ORDER, { state: 'flagged', rule: 'invalid_quantity' });
      counter.db.run(`UPDATE outbox_command SET actor_user_id = 'waiter' WHERE id = ?`, [id]);
    },
    withinSeconds: 15,
    pill: ['waiter'],
    order: ['counter', 'waiter'],
    text: /^Tavolo 4: aggiunta di una riga, .*Si decide alla cassa/,
    ends: ({ devices: { counter } }) => counter.db.run(`UPDATE outbox_command SET state = 'done', rule = NULL`),
  },
};

beforeAll(() => {
  for (const level of ['info', 'warn', 'error'] as const) vi.spyOn(console, level).mockImplementation(() => {});
});

it.each(Object.entries(CASES) as [TroubleKind, Case][])(
  'tells of a trouble with what is to be done, and no longer than it lasts: %s',
  async (kind, { happens, withinSeconds, pill, order, text, ends }) => {
    const house = await openHouse();
    house.start();
    await house.pass(MINUTE);
    // A quiet minute first: a trouble that was there from the start would otherwise pass for the
    // one made below.
    expect(await house.told(kind)).toEqual({ pill: [], order: [], texts: [] });

    house.as('counter', () => happens(house));
    await house.pass(withinSeconds * SECOND);
    const told = await house.told(kind);
    expect(told).toMatchObject({ pill, order });
    expect(told.texts).toContainEqual(expect.stringMatching(text));

    // Where nothing ends the fault by itself, the waiter marks the calls as seen. The next ping
    // takes the ids to the counter, whose look then notes them in its database and stops finding
    // them.
    if (ends) house.as('counter', () => ends(house));
    else
      house.as('waiter', () =>
        noteSeen(
          troubleBoard()
            .get()
            .calls.map(({ id }) => id),
        ),
      );
    await house.pass(30 * SECOND);
    expect(await house.told(kind)).toEqual({ pill: [], order: [], texts: [] });
  },
);

it.each([
  ['is off', COUNTER, true, ['waiter']],
  ['is off, and another one prints', BAR, true, []],
  ['is at work out of reach', COUNTER, false, []],
])('tells a waiter whose dishes went by the internet while the counter %s', async (_what, hub, isOff, pill) => {
  const house = await openHouse();
  const { db } = house.devices.waiter;
  // Changes which till prints the sheets, in the waiter's catalogue alone. With the bar there, it
  // differs from the handheld's own terminal and sheetsByInternet finds no trouble.
  db.run(
    `UPDATE catalog_entity SET payload = json_set(payload, '$.orderTicketHubTerminalId', ?) WHERE kind = 'locationHub'`,
    [hub],
  );
  house.start();
  addItem(db, ORDER, 'polpo', { name: 'Polpo', quantity: 2, primaryDepartmentIds: ['kitchen'] });
  // The cover has no department and is nobody's to cook, so of the two items sent the text names
  // just "2 Polpo".
  addItem(db, ORDER, 'covers', { name: 'Coperto', type: 'cover' });
  const variables = { itemIds: ['covers', 'polpo'] };
  const send = () => queued(db, ORDER, { kind: 'submitOrder', state: 'done', variables });
  const told = { pill, order: pill, texts: pill.map(() => expect.stringMatching(/^Tavolo 4: 2 Polpo: la comanda/)) };
  house.as('waiter', send);
  await house.pass(MINUTE);
  house.isCounterOff = isOff;
  house.isWaiterOutside = true;
  house.as('waiter', () => {
    // The link goes first: its change makes the watcher note since when the mother till is lost,
    // and a sheet counts if it was sent since then.
    setLinkState('server');
    send();
  });
  // Three seconds are less than the eight in which a handheld may come back, so nobody is called
  // yet.
  await house.pass(3 * SECOND);
  expect(await house.told('sheet')).toMatchObject({ pill: [] });
  // The counter last called at the start, so by now she has been silent for about eight minutes,
  // more than the five after which she counts as off. When she is at work she has called again
  // since the dishes were sent.
  await house.pass(7 * MINUTE);
  expect(await house.told('sheet')).toMatchObject(told);
  house.asked.length = 0;
  await house.pass(10 * MINUTE);
  // While she is off she is asked about once a minute, ten times in ten minutes. The other rows
  // expect none: either another till prints, or her last call came after the sending, and then no
  // later look needs to ask.
  expect(house.asked.filter((name) => name === 'PosIotAccess')).toHaveLength(10 * pill.length);
  // The restart forgets the answer of the cloud but not since when she is lost, which is a setting
  // in the database. The first look asks again, and the second, two seconds later, can tell.
  house.open('waiter');
  await house.pass(3 * SECOND);
  expect(await house.told('sheet')).toMatchObject(told);
  // Beside her again the noted moment is cleared, and with it every sheet sent by the internet,
  // though the pings are still cut off.
  house.as('waiter', () => setLinkState('mother'));
  await house.pass(3 * SECOND);
  expect(await house.told('sheet')).toMatchObject({ pill: [] });
});

it('sends one of them to the kitchen: whoever says so at a handheld spares the other tills', async () => {
  const house = await openHouse();
  house.start();
  house.as('counter', () => CASES.sheet.happens(house));
  await house.pass(15 * SECOND);
  expect(await house.told('sheet')).toMatchObject({ pill: ['bar', 'waiter'] });
  // The sheet is still in doubt at the counter. What silences the bar is the id, which goes to the
  // counter with a ping and from there to the other till.
  house.as('waiter', () => noteSeen(['sheet']));
  await house.pass(15 * SECOND);
  expect(await house.told('sheet')).toMatchObject({ pill: [] });
});

it('has an idle device ask the cloud for nothing but what the office wants', async () => {
  const house = await openHouse();
  house.start();
  await house.pass(30 * MINUTE);
  // At the start, and six times since.
  const rounds = Array.from({ length: 7 * everybody.length }, () => ['PosDeviceIssueRequests', 'PosOpenDeviceIssues']);
  // Seven rounds of three devices with two questions each are 42 names. They are sorted because
  // the order of arrival doesn't matter, while one question more or of another kind fails.
  expect(house.asked.toSorted()).toEqual(rounds.flat().toSorted());
});

// A known payment id normally silences the trouble. In the first row the till restarted while the
// terminal was working, so the id doesn't prove that the amount got there.
it.each([
  ['before the terminal had the amount of a payment', 'recorded', 'app_restart', true],
  ['after the payment was recorded', 'recorded', 'connection_lost', false],
  ['before there was a payment', null, 'connection_lost', true],
])('warns whoever opens the order of a card that was lost %s', async (_when, paymentId, reason, isTold) => {
  const house = await openHouse();
  house.start();
  // The bar is no hub: only the cloud hears of it.
  house.as('bar', () =>
    house.devices.bar.db.run(
      `INSERT INTO card_tx (id, pos_id, kind, amount_cents, order_id, payment_id, state, unknown_reason, started_at, updated_at)
        VALUES ('charge', 'pos', 'payment', 1200, ?, ?, 'unknown', ?, '2026-03-01T20:00:00.000Z', '')`,
      [ORDER, paymentId, reason],
    ),
  );
  // Enough for one look, which tells the cloud at once when the money in doubt has changed.
  await house.pass(3 * SECOND);
  for (const name of ['counter', 'waiter'] as const) {
    const { db } = house.devices[name];
    // Does what opening the order does. The bar needn't, having the charge in its own database.
    house.as(name, () => learnPayments(db, readOrder(db, ORDER)));
  }
  await house.pass(0);
  expect(await house.told('payment')).toMatchObject({ order: isTold ? everybody : [] });
});

it('sends nobody to the kitchen for dishes of last night', async () => {
  const house = await openHouse();
  const { counter } = house.devices;
  // This sheet is 22 hours old when the house opens, and it is there before the first look.
  sheet(counter.db, '2026-02-28T22:00:00.000Z');
  counter.heldUp.set('sheet', { reason: 'out_of_paper', printer: 'Cucina' });
  house.start();
  await house.pass(MINUTE);
  expect(await house.told('sheet')).toMatchObject({ pill: [], order: [] });
});

it('tells a waiter of the receipts and the dishes that wait on their device since it was a till', async () => {
  const house = await openHouse();
  const { waiter, bar } = house.devices;
  const payload = JSON.stringify({ action: 'print_receipt', paymentTerminalId: BAR });
  // The same leftovers on both devices: the bar asks about them among its own prints, while the
  // handheld prints nothing and so has to call.
  for (const { db } of [waiter, bar]) {
    const receipt = { kind: 'receipt', subjectId: 'paid', amountCents: 2800, payload } as const;
    // Nine days old and still told: age silences a sheet for the kitchen, not a receipt that is
    // owed.
    recordJob(db, { id: 'paid', jobAt: '2026-02-20T20:00:00.000Z', ...receipt });
    takePayment(db, 'paid', { orderId: ORDER });
    sheet(db);
  }
  house.start();
  await house.pass(SECOND);
  expect(await house.told('receipt')).toMatchObject({
    pill: ['waiter'],
    texts: [expect.stringMatching(/^Tavolo 4: scontrino di €28,00, non è uscito\. Toccava a questo dispositivo/)],
  });
  expect(await house.told('sheet')).toMatchObject({ pill: ['waiter'] });
  // The cloud now answers that this payment has its receipt, and the handheld stops calling once
  // it has asked again.
  house.printedElsewhere.push({ paymentId: 'paid', kind: 'sale', status: 'issued' });
  await house.pass(5 * MINUTE);
  expect(await house.told('receipt')).toMatchObject({ pill: [] });
});
