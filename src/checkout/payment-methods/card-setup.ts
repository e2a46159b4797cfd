import { selectedCardTerminal } from '../../card/terminal/chosen-terminal';
import type { LocalDb } from '../../store/local-db';
import type { CardSetup } from './card-route';
import { readSelectedTerminal } from '../services/selected-terminal';

export function readCardSetup(db: LocalDb, locationId: string): CardSetup {
  const till = readSelectedTerminal(db, locationId);
  return {
    terminal: selectedCardTerminal(db),
    requireCardOutcome: till?.requireCardOutcome ?? true,
    cloudDevice: till?.amountExchangeMode === 'cloud' ? till.cardCloudDevice : null,
  };
}
