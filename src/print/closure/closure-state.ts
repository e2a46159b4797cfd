import { isRecord, parseJson } from '../../domain/json';
import { log } from '../../platform/log';
import type { LocalDb } from '../../store/local-db';
import { readSetting, writeSetting } from '../../store/settings/settings';
import type { RtBaseline } from '../reconciliation/judge-counters';
import type { StandingPrinter } from '../reconciliation/reconciliation';

export type ClosurePhase =
  | 'idle'
  /** New documents wait for a closure that is due, or for the next day. */
  | 'holding'
  /** Z reports are being sent. */
  | 'closing'
  /** They are sent, and the counters will tell. */
  | 'awaiting_reread'
  /** A printer has issued more than anybody sent to it. */
  | 'blocked_over';

/** "schedule": the nightly one. "single": of one printer. "forced": somebody wants it now. */
export type ZPurpose = 'schedule' | 'single' | 'forced';

export interface ZTarget {
  closuresBefore: number;
  attempts: number;
  /** Since when it hasn't answered after its Z. */
  silentSince?: string;
  /** The cloud will hear of it. */
  recorded?: boolean;
}

/** Where the closure of the fiscal day stands. It outlives the app: a till that starts again goes on from here. */
export interface ClosureState {
  phase: ClosurePhase;
  /** Documents recorded before it still print. */
  holdSince: string | null;
  /** The day that is being closed, by the printers' clock. */
  day: string | null;
  /** "nwp": a printer takes nothing before its Z. */
  closeDue: 'schedule' | 'nwp' | null;
  closedDay: string | null;
  /** By the printers' clock: what is sold from the closure until then belongs to the next day. */
  releaseAt: string | null;
  zTargets: Record<string, ZTarget>;
  zPurpose: ZPurpose | null;
  zSentAt: string | null;
  zDone: string[];
  zFailed: string[];
  zFailedAt: string | null;
  /** Where a single Z, or a block, goes back to. */
  resume: 'idle' | 'holding';
  /** Printers whose day is still to be closed: they print nothing before. */
  owedZ: string[];
  zDoneClosures: Record<string, number>;
  zDoneAt: Record<string, string>;
  baselines: Record<string, RtBaseline>;
  standing: Record<string, StandingPrinter>;
  /** When the till was taken from another device, by the house's clock. */
  takenOverAt: string | null;
  lastCheckAt: string | null;
  lastSiteCloseAt: string | null;
  rebaseNext: boolean;
  /** Printers on which another till may have printed: their counters are taken as they are once they can be read. */
  rebaseRts: string[];
  /** Printers that no longer close their day by themselves. */
  autoZOff: string[];
}

const INITIAL: ClosureState = {
  phase: 'idle',
  holdSince: null,
  day: null,
  closeDue: null,
  closedDay: null,
  releaseAt: null,
  zTargets: {},
  zPurpose: null,
  zSentAt: null,
  zDone: [],
  zFailed: [],
  zFailedAt: null,
  resume: 'idle',
  owedZ: [],
  zDoneClosures: {},
  zDoneAt: {},
  baselines: {},
  standing: {},
  takenOverAt: null,
  lastCheckAt: null,
  lastSiteCloseAt: null,
  rebaseNext: false,
  rebaseRts: [],
  autoZOff: [],
};

export interface ClosureRecord {
  readonly state: Readonly<ClosureState>;
  /** Nothing was stored: nobody knows what happened before. */
  readonly isNew: boolean;
  /** Kept before anybody acts on it. */
  change(changes: Partial<ClosureState>): void;
  /** The till has nothing to close any more. What it knows of its last closures stays. */
  reset(): void;
}

/** Once the stack is stopped another one may have taken over: what this one still learns is its own. */
export function openClosureRecord(db: LocalDb, locationId: string, isStopped: () => boolean): ClosureRecord {
  const key = `rtClosure:${locationId}`;
  const stored = readStored(readSetting(db, key));
  let state: ClosureState = { ...INITIAL, ...stored };

  function change(changes: Partial<ClosureState>): void {
    const changed = { ...state, ...changes };
    if (!isStopped()) writeSetting(db, key, JSON.stringify(changed));
    state = changed;
  }
  return {
    get state() {
      return state;
    },
    isNew: stored === null,
    change,
    reset() {
      const { closedDay, zDoneClosures, zDoneAt, standing, takenOverAt, rebaseRts } = state;
      change({ ...INITIAL, closedDay, zDoneClosures, zDoneAt, standing, takenOverAt, rebaseRts });
    },
  };
}

function readStored(text: string | null): Partial<ClosureState> | null {
  if (text === null) return null;
  const stored = parseJson(text);
  if (isRecord(stored)) return stored;
  log.warn('chiusura automatica: stato non leggibile, si riparte da capo', text.slice(0, 80));
  return null;
}
