import type { LocalDb } from '../../store/local-db';
import { readSelectedTerminal } from '../services/selected-terminal';

/** The way on which the amount reaches a card terminal. */
export type CardPort =
  /** On the local network. */
  { kind: 'ecr17' } | { kind: 'cloud'; locationId: string; terminalId: string; cloudDeviceId: string };

/** How the till takes cards. */
export interface CardRoad {
  /** A payment is recorded once the terminal has said how the charge ended. */
  waitsForOutcome: boolean;
  port: CardPort;
  /** Why the amount has to be keyed on the terminal while the cloud is out of reach; null where it doesn't pass through it. */
  offlineNotice: string | null;
}

const OFFLINE_NOTICE =
  'Impossibile fare scambio importo perché la cassa è offline: digita l’importo sul terminale. Il documento si può emettere lo stesso.';

export function readCardRoad(db: LocalDb, locationId: string): CardRoad {
  const till = readSelectedTerminal(db, locationId);
  const throughCloud = till?.amountExchangeMode === 'cloud';
  const device = throughCloud ? till.cardCloudDevice : null;
  return {
    waitsForOutcome: till?.requireCardOutcome ?? true,
    port: device?.enabled
      ? { kind: 'cloud', locationId, terminalId: till!.id, cloudDeviceId: device.id }
      : { kind: 'ecr17' },
    offlineNotice: throughCloud ? OFFLINE_NOTICE : null,
  };
}
