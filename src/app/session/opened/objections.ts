import type { LocalDb } from '../../../store/local-db';
import type { TerminalHolder } from '../../../store/session/terminal-holder';
import { isSavedTill, type TillSession } from '../../../store/session/till-session';
import { Observed } from '../../../platform/observed';
import { useObserved } from '../../../ui/kit/observed';

/** What the cloud says against a session that opened before it could be asked. */
type Objection =
  | { kind: 'inUse'; holder: TerminalHolder }
  /** The till, its location or the right to use it are gone. */
  | { kind: 'over' };

let opened: TillSession | null = null;
const objection = new Observed<Objection | null>(null);

/** From now on only objections to this session count; null while the next one is being chosen. */
export function expectObjections(session: TillSession | null): void {
  opened = session;
  objection.set(null);
}

/** Nobody has left it since. */
export const isStillOpen = (session: TillSession): boolean => session === opened;

export function raiseObjection(session: TillSession, raised: Objection): void {
  if (isStillOpen(session)) objection.set(raised);
}

/** For whoever may have made the device forget its till: the session that stands on it is over. */
export function endForgottenSession(db: LocalDb): void {
  if (opened && !isSavedTill(db, opened)) objection.set({ kind: 'over' });
}

export const settleObjection = (): void => objection.set(null);

export const currentObjection = objection.get;
export const useObjection = (): Objection | null => useObserved(objection);
