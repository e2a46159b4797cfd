/*
 * Works out which card terminal on the local network belongs to this till and how to speak to it.
 * surroundingsOf reads the till and the card terminals of the selected location, and the lookups
 * choose among these. selectedCardTerminal reports a faulty terminal with its reason, while
 * usableCardTerminal and cardTerminalOf give null for it and otherwise build the config an
 * exchange needs.
 */
import { readCardTerminals, readTerminals } from '../../store/catalogue/readers/tills';
import type { CatalogCardTerminal, CatalogTerminal } from '../../store/catalogue/records';
import type { LocalDb } from '../../store/local-db';
import { log } from '../../platform/log';
import {
  readSelectedCardTerminalPosId,
  readSelectedLocationId,
  readSelectedTerminalId,
} from '../../store/settings/session-choice';
import { cardTerminalUnusable, type CardTerminalFault } from '../card-terminal-usable';
import type { CardTerminalConfig } from './card-exchanges';

export interface UsableCardTerminal {
  posId: string;
  config: CardTerminalConfig;
}

interface Surroundings {
  till: CatalogTerminal | null;
  cardTerminals: readonly CatalogCardTerminal[];
}

function surroundingsOf(db: LocalDb): Surroundings {
  const locationId = readSelectedLocationId(db);
  // Without a location there is nothing to choose from, so all the lookups below give null.
  if (locationId === null) return { till: null, cardTerminals: [] };
  const tillId = readSelectedTerminalId(db);
  return {
    till: readTerminals(db, locationId).find(({ id }) => id === tillId) ?? null,
    cardTerminals: readCardTerminals(db, locationId),
  };
}

/** What the administration gave to the till comes before what was chosen on this device. */
function chosenTerminal(db: LocalDb, { till, cardTerminals }: Surroundings): CatalogCardTerminal | null {
  // A cloud device counts by being there, whether enabled or not.
  const throughCloud = till?.amountExchangeMode === 'cloud' && till.cardCloudDevice !== null;
  // A posId given to the till wins even if the catalogue no longer has it: the result is then
  // null, not the local choice.
  const posId = till?.posId ?? (throughCloud ? null : readSelectedCardTerminalPosId(db));
  return cardTerminals.find(({ id }) => id === posId) ?? null;
}

export type SelectedCardTerminal =
  | { kind: 'ready'; posId: string; name: string }
  | { kind: 'unusable'; posId: string; name: string; reason: CardTerminalFault };

/** The card terminal on the local network that this till charges; null when it has none. */
export function selectedCardTerminal(db: LocalDb): SelectedCardTerminal | null {
  const terminal = chosenTerminal(db, surroundingsOf(db));
  if (!terminal) return null;
  const { id: posId, name } = terminal;
  const reason = cardTerminalUnusable(terminal);
  return reason ? { kind: 'unusable', posId, name, reason } : { kind: 'ready', posId, name };
}

/** For a charge or a question. */
export function usableCardTerminal(db: LocalDb): UsableCardTerminal | null {
  const around = surroundingsOf(db);
  const terminal = chosenTerminal(db, around);
  if (!terminal) {
    log.info('carta: nessun terminale scelto su questa cassa');
    return null;
  }
  const reason = cardTerminalUnusable(terminal);
  if (reason) log.warn('carta: il terminale scelto non è utilizzabile', { posId: terminal.id, reason });
  // The fault check comes before withConfig, which takes tid as present. The till's code turns
  // into its digits, the last eight of them, without leading zeros: C1234567890 gives 34567890,
  // and 000 gives 1.
  return reason ? null : withConfig(terminal, around.till);
}

/** The terminal that made a charge, whatever this till uses today. */
export function cardTerminalOf(db: LocalDb, posId: string): UsableCardTerminal | null {
  // The search covers the location selected now, so a posId from another one may not be found.
  const { till, cardTerminals } = surroundingsOf(db);
  const terminal = cardTerminals.find(({ id }) => id === posId);
  return terminal && !cardTerminalUnusable(terminal) ? withConfig(terminal, till) : null;
}

const withConfig = ({ id, ip, port, tid }: CatalogCardTerminal, till: CatalogTerminal | null): UsableCardTerminal => ({
  posId: id,
  config: { ip, port, tid: tid!, cashRegisterId: cashRegisterIdOf(till?.code) },
});

/** A terminal knows tills by numbers of up to eight digits. */
const cashRegisterIdOf = (code: string | null | undefined): string =>
  (code ?? '').replace(/\D/g, '').slice(-8).replace(/^0+/, '') || '1';
