import { onCloudReturn } from '../../api/cloud-line';
import type { GraphqlExecutor } from '../../api/graphql-executor';
import { messageOf } from '../../domain/message-of';
import { eachOnce, troubleRule, type Trouble } from '../../domain/troubles/trouble';
import { NO_TROUBLES, toldBy, troubleBoard, troublesForTills } from '../../links/troubles/trouble-board';
import { log } from '../../platform/log';
import { forgetTwiceIssued } from '../../print/ledger/twice-issued';
import {
  printTroubles,
  troublesLeftByTill,
  twiceIssuedTroubles,
  withGuest,
} from '../../print/unsettled/print-troubles';
import { printersSay, printingTill, type Printing } from '../../print/unsettled/printing-till';
import { StoredRead } from '../../store/db/stored-read';
import type { LocalDb } from '../../store/local-db';
import { isHandheldDevice, readSelectedTerminalId } from '../../store/settings/session-choice';
import { SETTING_KEYS } from '../../store/settings/setting-keys';
import { readSetting } from '../../store/settings/settings';
import { tillNow } from '../../store/till-time';
import { subscribeLinkState } from '../../sync/link-state';
import { noteOutcomeSeen } from '../../sync/outbox/queue/unseen-outcomes';
import { collectIssues } from '../collect-issues';
import { reportIssues, reportSettledIssues } from '../reporting/report-issues';
import { outcomeTroubles } from '../sync/outcome-troubles';
import { watchMotherSilence } from './mother-silence';
import { paymentTroubles } from './payment-troubles';
import { motherLostAt, sheetsByInternet } from './sheets-by-internet';

const LOOK_EVERY_MS = 2000;

export interface WatchedDevice {
  db: LocalDb;
  locationId: string;
  executor: GraphqlExecutor;
  /** Null where nothing prints. */
  printing(): Printing | null;
  /** Tells the other tills at once, where this one is the hub. */
  tellTills(): Promise<void>;
  lookEveryMs?: number;
}

/** Finds what goes wrong on this device, and hears what others have found. Answers what ends it. */
export function watchTroubles(device: WatchedDevice): () => void {
  const { db, locationId, executor, printing, tellTills, lookEveryMs = LOOK_EVERY_MS } = device;
  const board = troubleBoard();
  const read = troublesReader(db, locationId, watchMotherSilence(executor, db, locationId));
  let told = '[]';
  let isMoneyToTell = false;

  function look(): void {
    const { seen, here: before, moneyElsewhere } = board.get();
    for (const { id, kind } of before.filter((trouble) => seen.has(trouble.id))) {
      if (kind === 'twiceIssued') forgetTwiceIssued(db, id);
      else noteOutcomeSeen(db, id);
    }
    const { here, asked } = read(printing());
    const heard = [...moneyElsewhere, ...toldBy('hub'), ...toldBy('mother')].map((told) => recognised(db, told));
    // What this device knows of its own orders counts more than what it hears.
    const known = eachOnce([...heard, ...here]).filter(({ id }) => !seen.has(id));
    const calls = known.filter((trouble) => !asked.has(trouble.id) && callsFor(db, trouble, here));
    if (JSON.stringify([known, calls]) !== JSON.stringify([board.get().known, board.get().calls]))
      board.patch({ known, calls });
    if (here !== before) board.patch({ here });
    const telling = JSON.stringify(troublesForTills());
    if (telling !== told) void tellTills();
    told = telling;
    if (moneyIn(here) !== moneyIn(before)) void tellOfMoney();
  }

  /** Another till may ask for the same money within a minute. */
  async function tellOfMoney(): Promise<void> {
    isMoneyToTell = true;
    try {
      const { interrupted } = await reportIssues(executor, db);
      if (interrupted) return;
      await reportSettledIssues(executor, db);
      isMoneyToTell = false;
    } catch (error) {
      log.warn('problemi: incassi da chiarire non detti', messageOf(error));
    }
  }

  function attempt(): void {
    try {
      look();
    } catch (error) {
      log.warn('problemi: non letti, riprovo', messageOf(error));
    }
  }
  attempt();
  const timer = setInterval(attempt, lookEveryMs);
  // What waits for the mother till leaves by the internet in the very moment in which she is lost.
  const unfollow = subscribeLinkState(attempt);
  // The terminal and the cloud are often lost together.
  const stopTelling = onCloudReturn(() => void (isMoneyToTell && tellOfMoney()));
  return () => {
    clearInterval(timer);
    unfollow();
    stopTelling();
    // Another location has other troubles.
    board.set(NO_TROUBLES);
  };
}

const moneyIn = (troubles: readonly Trouble[]): string =>
  troubles.flatMap(({ kind, id }) => (kind === 'payment' ? id : [])).join();

/** Who took the money for a receipt knows whose it is. */
const recognised = (db: LocalDb, trouble: Trouble): Trouble =>
  trouble.kind === 'receipt' && trouble.orderId === null
    ? withGuest(db, trouble, trouble.id.replace(/_void$/, ''))
    : trouble;

function callsFor(db: LocalDb, trouble: Trouble, here: readonly Trouble[]): boolean {
  if (troubleRule(trouble).reaches === 'order') return false;
  const { concerns } = trouble;
  const isOurs = () => [readSelectedTerminalId(db), readSetting(db, SETTING_KEYS.operatorUserId)].includes(concerns);
  return concerns === null || here.includes(trouble) || isOurs();
}

interface Found {
  here: readonly Trouble[];
  /** The ids of those that this device asks about elsewhere: among its prints, or beside the sync icon. */
  asked: ReadonlySet<string>;
}

/** Reads what this device finds by itself, and answers the same until something has changed. */
function troublesReader(
  db: LocalDb,
  locationId: string,
  isMotherOff: (forMs: number) => boolean,
): (printing: Printing | null) => Found {
  const stored = new StoredRead(db);
  let found: Found | null = null;
  let readWith = '';
  return (printing) => {
    const nowMs = tillNow(db);
    const lostAtMs = motherLostAt(db, nowMs);
    // Sent by the internet, a sheet becomes a trouble by waiting.
    const facts = `${printing && printersSay(printing)} ${lostAtMs && nowMs}`;
    if (found && facts === readWith && stored.isCurrent()) return found;
    readWith = facts;
    const all = stored.read(() => {
      const prints = printing ? printTroubles(db, printingTill(printing)) : [];
      const left = isHandheldDevice(db) ? troublesLeftByTill(db, locationId) : [];
      const outcomes = [...outcomeTroubles(db), ...twiceIssuedTroubles(db, locationId)];
      const money = paymentTroubles(db, collectIssues(db, ['card', 'charge', 'payment']));
      const asked = [...prints, ...outcomes.filter(({ kind }) => kind === 'stuck')].map(({ id }) => id);
      const sheets = sheetsByInternet(db, lostAtMs, nowMs, isMotherOff);
      return { here: [...money, ...prints, ...left, ...outcomes, ...sheets], asked };
    });
    const isSame = found && JSON.stringify(found.here) === JSON.stringify(all.here);
    found = { here: isSame ? found!.here : all.here, asked: new Set(all.asked) };
    return found;
  };
}
