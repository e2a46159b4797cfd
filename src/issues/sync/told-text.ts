import { isFiscalReportKind } from '../../domain/commands/command-kinds';
import { joined } from '../../domain/joined';
import { parseJson } from '../../domain/json';
import { orderVatRateLabel } from '../../domain/money/vat-basis-points';
import { clockTime } from '../../domain/time/clock-time';
import type { Trouble } from '../../domain/troubles/trouble';
import type { LocalDb } from '../../store/local-db';
import { commandsAboutLine, type FlaggedCommand } from '../../sync/outbox/queue/outbox-queries';
import { ruleText } from '../../sync/refusals/rule-text';
import { itemNameOf } from '../item-name';
import { flaggedKindLabel } from './flagged-text';
import { lostReportText } from './lost-report-text';

/** What a command that names a line says of it. */
interface LineInput {
  id?: string;
  name?: string;
  vatRate?: number;
  itemIds?: readonly string[];
  printedByTerminal?: boolean;
}

const inputOf = ({ variables }: Pick<FlaggedCommand, 'variables'>) => (parseJson(variables) ?? {}) as LineInput;

const ADDS_DISH: ReadonlySet<string> = new Set(['addOrderItem', 'addFreeOrderItem']);

const GONE_WITHOUT: Partial<Record<string, string>> = {
  setOrderCustomer: 'L’ordine è andato senza quella scheda.',
  setOrderPickup: 'Nome, telefono e ora sono rimasti sull’ordine.',
  setOrderDelivery: 'Il resto della consegna è rimasto com’era.',
};

const WITHOUT_TABLE =
  'Il suo tavolo è di altri clienti, o non c’è più. Trovi l’ordine «Al banco»: da lì spostalo dove siedono.';

/** "Polpo e patate, 20:15" */
export const gestureText = (db: LocalDb, command: FlaggedCommand): string =>
  joined(
    ', ',
    itemNameOf(db, command.id) ?? inputOf(command).name ?? flaggedKindLabel(command.kind),
    clockTime(command.occurredAt),
  );

/** What the till gave up or put right by itself, and what has become of it. */
export function toldFacts(db: LocalDb, told: FlaggedCommand): Pick<Trouble, 'what' | 'why'> {
  if (told.kind === 'createOrder') return { what: clockTime(told.occurredAt), why: WITHOUT_TABLE };
  const what = gestureText(db, told);
  if (isFiscalReportKind(told.kind)) return { what, why: lostReportText(told) };
  const became = ADDS_DISH.has(told.kind) ? dishText(db, told) : GONE_WITHOUT[told.kind];
  return { what, why: `${ruleText(told.rule)} ${became ?? 'Vale quello che c’è su Brimel.'}` };
}

const SHEETLESS = 'In cucina non è uscito nessun foglio.';

/** Whoever waits for the dish waits in vain, unless a till has printed its sheet. */
export const uncookedText = (db: LocalDb, orderId: string, lineId: string): string | null =>
  commandsAboutLine(db, orderId, lineId).some(
    (command) => command.kind === 'submitOrder' && inputOf(command).printedByTerminal,
  )
    ? null
    : SHEETLESS;

function dishText(db: LocalDb, told: FlaggedCommand): string {
  const { id = '', vatRate } = inputOf(told);
  const about = commandsAboutLine(db, told.orderId, id);
  const free = about.find(({ kind, state }) => kind === 'addFreeOrderItem' && state !== 'discarded');
  const uncooked = uncookedText(db, told.orderId, id);
  if (!free) return joined(' ', 'Non è su nessun conto.', uncooked);
  const rate = inputOf(free).vatRate;
  const instead =
    told.kind === 'addFreeOrderItem' && vatRate !== undefined && rate !== undefined
      ? `È sul conto con l’IVA al ${orderVatRateLabel(rate)} invece che al ${orderVatRateLabel(vatRate)}.`
      : 'È sul conto come voce libera, al prezzo che il cliente ha visto.';
  return joined(' ', instead, uncooked);
}
