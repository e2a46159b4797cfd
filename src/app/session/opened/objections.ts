import { useSyncExternalStore } from 'react';
import type { TerminalHolder } from '../../../store/session/terminal-holder';
import type { TillSession } from '../../../store/session/till-session';

/** What the cloud says against a session that opened before it could be asked. */
export type Objection =
  | { kind: 'inUse'; holder: TerminalHolder }
  /** The till, its location or the right to use it are gone. */
  | { kind: 'over' };

let opened: TillSession | null = null;
let objection: Objection | null = null;
const listeners = new Set<() => void>();

function set(nextOpened: TillSession | null, next: Objection | null): void {
  opened = nextOpened;
  objection = next;
  for (const listener of listeners) listener();
}

/** From now on only objections to this session count; null while the next one is being chosen. */
export const expectObjections = (session: TillSession | null): void => set(session, null);

export function raiseObjection(session: TillSession, raised: Objection): void {
  if (session === opened) set(session, raised);
}

export const settleObjection = (): void => set(opened, null);

function subscribe(listener: () => void): () => void {
  listeners.add(listener);
  return () => void listeners.delete(listener);
}

export const currentObjection = (): Objection | null => objection;

export const useObjection = (): Objection | null => useSyncExternalStore(subscribe, currentObjection, currentObjection);
