import { cardTerminalUnusable } from '../../card/card-terminal-usable';
import type { PaymentMethod } from '../../domain/payments/payment-vocabulary';
import { readCardTerminals } from '../../store/catalogue/readers/tills';
import type { LocalDb } from '../../store/local-db';
import { readSelectedCardTerminalPosId } from '../../store/settings/session-choice';
import { cardRoute, isTerminalMethod, type CardSetup } from '../payment-methods/card-route';
import { methodAvailability, type MethodOffer } from '../payment-methods/method-availability';
import { readSelectedTerminal } from '../services/selected-terminal';

/** What can be chosen to pay with. Where the till has no card terminal, the amount is keyed on one by hand. */
export function offeredMethods(db: LocalDb, locationId: string, methods: readonly PaymentMethod[]): MethodOffer[] {
  const setup = readCardSetup(db, locationId);
  const offers = methodAvailability(methods, setup);
  if (cardRoute(setup).kind !== 'terminal') return offers;
  const reason = NOT_DRIVEN_REASON;
  return offers.map((offer) => (isTerminalMethod(offer.method) ? { ...offer, reason } : offer));
}

const NOT_DRIVEN_REASON =
  'Questa cassa non comanda ancora il suo terminale carta: per incassare con la carta usa la cassa web sullo stesso ordine.';

function readCardSetup(db: LocalDb, locationId: string): CardSetup {
  const till = readSelectedTerminal(db, locationId);
  const posId = till?.posId ?? readSelectedCardTerminalPosId(db);
  const terminal = readCardTerminals(db, locationId).find(({ id }) => id === posId);
  const reason = terminal ? cardTerminalUnusable(terminal) : null;
  return {
    terminal: terminal
      ? reason
        ? { kind: 'unusable', name: terminal.name, reason }
        : { kind: 'ready', name: terminal.name }
      : null,
    requireCardOutcome: till?.requireCardOutcome ?? true,
    cloudDevice: till?.amountExchangeMode === 'cloud' ? till.cardCloudDevice : null,
  };
}
