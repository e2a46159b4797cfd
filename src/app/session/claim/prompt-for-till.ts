import { activeCanSign } from '../../../accounts/authorize/authorize';
import { readTerminals } from '../../../store/catalogue/readers/tills';
import type { LocalDb } from '../../../store/local-db';
import { houseNow } from '../../../store/server-clock';
import type { TerminalHolder } from '../../../store/session/terminal-holder';
import type { TillSession } from '../../../store/session/till-session';
import { readLocationTimeZone } from '../../../store/settings/session-identity';
import { terminalInUsePrompt, type TerminalInUsePrompt } from './in-use-prompt';

export const promptForTill = (
  db: LocalDb,
  { locationId, terminalId }: TillSession,
  holder: TerminalHolder,
  of: {
    /** What the till is called when the catalogue has no name for it. */
    unnamed: string;
    /** Somebody has signed for moving the hub already. */
    mayMoveHub?: boolean;
  },
): TerminalInUsePrompt =>
  terminalInUsePrompt({
    terminalName: readTerminals(db, locationId).find(({ id }) => id === terminalId)?.name ?? of.unnamed,
    holder,
    timeZone: readLocationTimeZone(db, locationId),
    now: houseNow().getTime(),
    canTransferHub: of.mayMoveHub === true || activeCanSign(db, 'transferHub', locationId),
  });
