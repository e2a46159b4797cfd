import { messageOf } from '../../domain/message-of';
import { log } from '../../platform/log';
import { onceDiskIsWell } from '../../store/db/once-disk-is-well';
import { createJoining } from '../fiscal/operations/join-running';
import type { ClosureGate } from '../stack/closure-gate';
import { CLAIM_LOST_TEXT } from '../texts/off-reasons';
import { createClosureChecks } from './closure-checks';
import type { RtClosureDeps } from './closure-deps';
import type { ClosurePhase } from './closure-state';
import { createClosureStep } from './closure-step';
import { createClosureWorks } from './closure-works';
import { createHolds } from './holds';
import { createClosureGate } from './rt-gate';
import { createZRuns, Z_REREAD_DELAY_MS } from './z-runs';

/** How often somebody should call `tick`. */
export const RT_CLOSURE_TICK_MS = 5000;

const MAX_FORCED_REREADS = 6;

export type ClosureAnswer = { ok: true } | { ok: false; error: string };

/** Closes the fiscal day of the location's printers, every night and without anybody. */
export interface RtClosure {
  gate: ClosureGate;
  phase(): ClosurePhase;
  /** The closure for which what is sold now waits; null while it waits for none. */
  holdingUp(): 'under_way' | 'failed' | null;
  /** Does what is due. Never fails. */
  tick(): Promise<void>;
  /** Somebody closes a printer's day: `run` makes the Z. A second one who asks meanwhile joins the first. Fails with a sentence for them. */
  manualZ(rt: string, run: () => Promise<void>): Promise<void>;
  /** Closes every printer's day now. */
  forceZ(): Promise<ClosureAnswer>;
  /** Has the printers checked as soon as none of them prints. */
  reconcileNow(): ClosureAnswer;
  /** Takes the printers' counters as they are, and lets the location print again. */
  releaseBlock(): Promise<ClosureAnswer>;
}

const refused = (error: string): ClosureAnswer => ({ ok: false, error });

export function createRtClosure(deps: RtClosureDeps): RtClosure {
  const works = createClosureWorks(deps);
  const { record, setting, reports, read } = works;
  const holds = createHolds(works);
  const zRuns = createZRuns(works);
  const checks = createClosureChecks(works, holds, zRuns);
  const gate = createClosureGate(works, checks);
  const step = createClosureStep(works, { holds, zRuns, checks, gate });

  const oneAtATime = createJoining<void>();
  let lastTurn: Promise<unknown> = Promise.resolve();
  let isTicking = false;
  const isClosing = () => record.state.phase === 'closing' || record.state.phase === 'awaiting_reread';

  /** One thing at a time, whoever asked for it. */
  function inTurn<Result>(work: () => Promise<Result>): Promise<Result> {
    const turn = lastTurn.then(work);
    lastTurn = turn.catch(() => {});
    return turn;
  }

  async function closeByHand(rt: string, run: () => Promise<void>): Promise<void> {
    if (isClosing()) throw new Error('una chiusura Z automatica è in corso');
    const before = await read(rt);
    if (before.count === 0) throw new Error('nessun documento dall’ultima Z: Z non fatta (sarebbe a vuoto)');
    // A document that came out between the Z and the reading would belong to neither day.
    gate.closingByHand.add(rt);
    try {
      const failure = await run().then(
        () => null,
        (error: unknown) => ({ error }),
      );
      if (failure) await deps.sleep(Z_REREAD_DELAY_MS);
      const after = await read(rt).catch((error: unknown) => {
        log.warn('chiusura automatica: lettura dopo la Z a mano non riuscita', rt, messageOf(error));
        return null;
      });
      const isClosed = after !== null && after.closures > before.closures;
      const noteClosed = () => zRuns.noteClosed(rt, after!, { isRecorded: failure === null });
      if (isClosed) await onceDiskIsWell(noteClosed);
      else if (failure) throw failure.error;
      if (after?.count === 0) await reports.send([reports.rowOf(rt, 'balanced')], { isForced: true });
    } finally {
      gate.closingByHand.delete(rt);
      deps.gateChanged();
    }
  }

  async function closeAll(): Promise<ClosureAnswer> {
    if (!setting.isActive()) return refused('chiusura automatica spenta per questa sede');
    if (deps.claimLost()) return refused(CLAIM_LOST_TEXT);
    if (isClosing()) return refused('una chiusura Z è già in corso');
    if (record.state.phase === 'blocked_over') {
      log.warn('chiusura automatica: force_z rifiutato, la sede è bloccata per RT sopra gli attesi');
      return refused('sede bloccata per RT sopra gli attesi: prima «Sblocca»');
    }
    const unreachable = await zRuns.closeAll('forced');
    for (let reread = 0; reread < MAX_FORCED_REREADS && record.state.phase === 'awaiting_reread'; reread++) {
      await deps.sleep(Z_REREAD_DELAY_MS);
      // Woken before its time: the printer may still be at its Z, and whoever comes next looks at it.
      if (deps.isStopped()) break;
      await zRuns.reread();
    }
    if (record.state.phase === 'awaiting_reread') return refused('Z mandata, rilettura non ancora riuscita');
    const { zFailed } = record.state;
    if (zFailed.length > 0) return refused(`Z non riuscita, prima dei documenti nuovi: ${zFailed.join(', ')}`);
    return unreachable.length > 0 ? refused(`RT non raggiungibili, Z dopo: ${unreachable.join(', ')}`) : { ok: true };
  }

  async function unblock(): Promise<ClosureAnswer> {
    if (record.state.phase !== 'blocked_over') return refused('la sede non è bloccata');
    if (deps.claimLost()) return refused(CLAIM_LOST_TEXT);
    await checks.release();
    return { ok: true };
  }

  return {
    gate,
    phase: () => record.state.phase,
    holdingUp() {
      if (!setting.isActive() || deps.claimLost()) return null;
      const { holdSince, zFailedAt, owedZ } = record.state;
      const printers = deps.printers();
      if (zFailedAt !== null && printers.every(({ id }) => owedZ.includes(id))) return 'failed';
      return holdSince !== null || printers.every(({ id }) => gate.isZPending(id)) ? 'under_way' : null;
    },

    async tick() {
      if (isTicking) return;
      isTicking = true;
      await inTurn(step).catch((error: unknown) =>
        log.error('chiusura automatica: passo non riuscito', messageOf(error)),
      );
      isTicking = false;
    },

    manualZ(rt, run) {
      const isOurs = setting.isActive() && deps.printers().some(({ id }) => id === rt);
      return isOurs ? oneAtATime(rt, () => inTurn(() => closeByHand(rt, run))) : run();
    },
    forceZ: () => inTurn(closeAll),
    releaseBlock: () => inTurn(unblock),

    reconcileNow() {
      if (!setting.isActive()) return refused('chiusura automatica spenta per questa sede');
      checks.ask();
      return { ok: true };
    },
  };
}
