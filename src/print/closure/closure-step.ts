import { messageOf } from '../../domain/message-of';
import { houseDay } from '../../domain/time/house-zone';
import { log } from '../../platform/log';
import { isWithin } from '../fiscal/is-within';
import type { ClosureChecks } from './closure-checks';
import type { RtGate } from './rt-gate';
import { withAll, type ClosureWorks } from './closure-works';
import type { Holds } from './holds';
import { Z_REREAD_DELAY_MS, type ZRuns } from './z-runs';

interface Engine {
  holds: Holds;
  zRuns: ZRuns;
  checks: ClosureChecks;
  gate: RtGate;
}

/** What the closure does whenever it is its turn, by where the day stands. */
export function createClosureStep(works: ClosureWorks, { holds, zRuns, checks, gate }: Engine): () => Promise<void> {
  const { deps, record, readings, setting, read } = works;
  /** How many closures a printer had when it was last told to leave its Z to the till. */
  const autoZTriedAt = new Map<string, number>();
  let isFirst = record.isNew;
  let isStarting = true;

  /** Whoever closes the day here from now on doesn't know what was printed until then. */
  function expectStrangers(): void {
    const rts = deps.sitePrinters().map(({ id }) => id);
    if (rts.join() !== record.state.rebaseRts.join()) record.change({ rebaseRts: rts });
  }

  function standDown(): void {
    const { phase, holdSince, owedZ, autoZOff } = record.state;
    const heldUp = phase !== 'idle' || holdSince !== null || owedZ.length > 0;
    if (heldUp || autoZOff.length > 0) record.reset();
    expectStrangers();
    // A till that has just started holds what it sells until it has looked at the printers: now nobody will.
    if (!heldUp && deps.heldCount() === 0) return;
    deps.release(null);
    deps.gateChanged();
  }

  /** Another device has taken this till: nobody here looks at the printers any more, and what waited for that prints. */
  function letGo(): void {
    expectStrangers();
    const { phase, resume, holdSince } = record.state;
    // What the printers had too many of may be the other device's.
    if (phase === 'blocked_over') record.change({ phase: resume });
    deps.release(holdSince);
    deps.gateChanged();
  }

  /** Another device, or another hub, may have closed the day since that was to be closed here. */
  function leaveToCounters(): void {
    const { phase, closeDue, zTargets, owedZ } = record.state;
    const due = closeDue === 'schedule' ? deps.printers().map(({ id }) => id) : Object.keys(zTargets);
    if (due.length === 0) return;
    zRuns.releaseAll({
      owedZ: withAll(owedZ, due),
      zTargets: {},
      zPurpose: null,
      zSentAt: null,
      ...(phase === 'blocked_over' && { phase }),
    });
  }

  async function switchOffAutoZ(): Promise<void> {
    if (deps.queue().running > 0) return;
    for (const { id } of deps.printers()) {
      const reading = readings.of(id);
      if (record.state.autoZOff.includes(id) || reading?.count !== 0) continue;
      if (autoZTriedAt.get(id) === reading.closures) continue;
      autoZTriedAt.set(id, reading.closures);
      try {
        await deps.disableAutoZ(id);
        record.change({ autoZOff: [...record.state.autoZOff, id] });
      } catch (error) {
        const text = 'chiusura automatica: Z automatica della RT non spenta, si riprova dopo la prossima Z';
        log.warn(text, id, messageOf(error));
      }
    }
  }

  /** Documents wait: whether their printers take any is looked at first. Answers whether a Z has begun. */
  async function readBeforePrinting(): Promise<boolean> {
    if (deps.queue().pending === 0) return false;
    const stranded = deps.stranded();
    for (const { id } of deps.printers()) {
      if (deps.isRunning(id) || gate.isFresh(id) || gate.isZPending(id)) continue;
      if (!gate.mayOpen(id) && !stranded.has(id)) continue;
      const counters = await read(id).catch((error: unknown) => {
        log.info('chiusura automatica: RT non letta prima del documento', id, messageOf(error));
        return null;
      });
      if (!counters) continue;
      if (!counters.needsClosure) {
        deps.gateChanged();
      } else if (counters.count === 0) {
        await zRuns.run({ [id]: counters.closures }, 'single');
        return true;
      } else if (record.state.closeDue === null) holds.start('nwp', readings.clock()!);
    }
    return false;
  }

  /** The printers' clock, when it is time to close their day. */
  function closingClock(): string | null {
    const { phase, closeDue, closedDay } = record.state;
    const clock = readings.clock();
    const { time } = setting;
    if (clock === null || time === null || phase !== 'idle' || closeDue !== null) return null;
    return clock.slice(11, 16) >= time && clock.slice(0, 10) !== closedDay ? clock : null;
  }

  async function holdWhenDue(): Promise<void> {
    if (closingClock() === null) return;
    // Their clock is reckoned by the till's, which somebody may have set since: a printer is asked before anything closes.
    for (const { id } of deps.printers()) {
      const counters = await read(id).catch(() => null);
      if (counters) break;
    }
    const clock = closingClock();
    if (clock !== null) holds.start('schedule', clock);
  }

  return async () => {
    if (deps.isStopped()) return;
    await setting.refresh();
    setting.tellObstacle();
    if (!setting.isActive()) return standDown();
    if (isFirst || deps.takenOver()) expectStrangers();
    isFirst = false;
    const { day } = record.state;
    if (deps.takenOver() || (isStarting && day !== null && day < houseDay(deps.houseNow()))) leaveToCounters();
    isStarting = false;
    if (deps.takenOver()) {
      record.change({ takenOverAt: deps.houseNow().toISOString() });
      deps.takeOverSettled();
    }
    if (deps.claimLost()) return letGo();
    checks.noteBacklog();

    if (record.state.phase === 'closing') {
      // The app was closed in the middle of it.
      record.change({ phase: 'awaiting_reread', zSentAt: record.state.zSentAt ?? deps.now().toISOString() });
    }
    const { phase, zSentAt } = record.state;
    if (phase === 'awaiting_reread') {
      const isTooSoon = zSentAt !== null && isWithin(Z_REREAD_DELAY_MS, Date.parse(zSentAt), deps.now().getTime());
      return isTooSoon ? undefined : zRuns.reread();
    }
    await switchOffAutoZ();
    if (phase === 'blocked_over') return checks.runWhileBlocked();
    if (await readBeforePrinting()) return;
    await holdWhenDue();
    if (record.state.closeDue !== null) return checks.runFinalIfDue();
    if (record.state.phase === 'holding' && zRuns.isReleaseDue()) return zRuns.releaseAll();
    await checks.runIfDue();
  };
}
