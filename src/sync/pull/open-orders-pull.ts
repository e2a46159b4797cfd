import { serverAnswered } from '../../api/graphql-executor';
import { log } from '../../platform/log';
import { currentLinkState, subscribeLinkState } from '../link-state';
import { noteOrdersTouched } from '../outbox/orders-touched';
import type { OrdersPullResult, PulledOrders } from './pull-orders';

export const PULL_INTERVAL_MS = 120_000;
/** Only a full pull notices an order that the cloud lost without changing it. */
export const FULL_PULL_EVERY = 30;
export const BLOCKED_LOG_EVERY = 15;

/** What the pulls need of the sync engine. */
export interface PullEngine {
  status(): { pending: number };
  subscribe(listener: (status: { pending: number }) => void): () => void;
  noteServerReached(online: boolean): void;
}

export interface OpenOrdersPullDeps {
  engine: PullEngine;
  pull(): Promise<OrdersPullResult>;
  pullChanged(since: string): Promise<OrdersPullResult>;
  /** The instant from which on gestures may have been settled that no pull has followed up. */
  settledBeforeStart(): string;
  /** Reads the orders whose gestures were settled since the instant. */
  pullSettled(since: string): Promise<PulledOrders>;
  /** Resolves when nobody is touching the till. */
  whenQuiet(): Promise<void>;
  onForeground(listener: () => void): () => void;
  /** Whether a command about an order may leave now. */
  hasSendableWork(): boolean;
  /** Whether a gesture was given up since the instant. */
  hasGivenUpSince(since: string): boolean;
  /** The time by which gestures are settled. */
  now(): number;
}

type OrdersPull = 'full' | 'periodic';

/** Keeps the till's orders as the cloud has them until the returned function is called. */
export function startOpenOrdersPull({ engine, ...deps }: OpenOrdersPullDeps): () => void {
  let isStopped = false;
  let isPulling = false;
  /** The widest pull that was asked for and hasn't begun. */
  let wanted: OrdersPull | null = 'full';
  let isAwaitingQuiet = false;
  let putOff = 0;

  /** The cloud's time at the last pull that saw everything. */
  let watermark: string | null = null;
  let pullsSinceFull = 0;

  let settledSince = deps.settledBeforeStart();
  let hasDrained = false;
  let wasDrained = engine.status().pending === 0;

  async function want(pull: OrdersPull): Promise<void> {
    if (wanted !== 'full') wanted = pull;
    await pullWhenQuiet();
  }

  async function pullWhenQuiet(): Promise<void> {
    if (wanted === null || isAwaitingQuiet) return;
    isAwaitingQuiet = true;
    await deps.whenQuiet();
    isAwaitingQuiet = false;
    pullWanted();
  }

  function pullWanted(): void {
    if (wanted === null || !mayPull() || isDraining()) return;
    const pull = wanted;
    wanted = null;
    void run(pull);
  }

  /** A handheld has its orders from its mother till. */
  const isOff = () => isStopped || currentLinkState() === 'mother';
  const mayPull = () => !isPulling && !isOff();

  /** While commands leave, what a pull reads is old before it is written. Behind one that can't leave, nothing waits. */
  function isDraining(): boolean {
    const { pending } = engine.status();
    if (pending === 0) return false;
    const canLeave = deps.hasSendableWork();
    putOff += 1;
    if (putOff === 1 || putOff % BLOCKED_LOG_EVERY === 0) logPutOff(pending, canLeave);
    return canLeave;
  }

  async function run(pull: OrdersPull | null): Promise<void> {
    isPulling = true;
    try {
      if (pull !== null) await readOrders(pull);
      // Once more when the queue has drained meanwhile.
      do hasDrained = false;
      while (!isOff() && (await readSettled()) && hasDrained);
    } finally {
      isPulling = false;
    }
    await pullWhenQuiet();
  }

  async function readOrders(pull: OrdersPull): Promise<void> {
    const since = pull === 'periodic' && pullsSinceFull < FULL_PULL_EVERY - 1 ? watermark : null;
    const result = await read(() => (since === null ? deps.pull() : deps.pullChanged(since)));
    if (result === null) return;
    watermark = result.serverTime;
    pullsSinceFull = since === null ? 0 : pullsSinceFull + 1;
    engine.noteServerReached(true);
  }

  async function readSettled(): Promise<boolean> {
    const startedAt = new Date(deps.now()).toISOString();
    const result = await read(() => deps.pullSettled(settledSince));
    if (result !== null) settledSince = startedAt;
    return result !== null;
  }

  /** Null when the pull failed, or when nobody waits for it any more. */
  async function read<Result extends PulledOrders>(pull: () => Promise<Result>): Promise<Result | null> {
    try {
      const result = await pull();
      if (isStopped) return null;
      noteOrdersTouched([...result.applied, ...result.closed]);
      logPulled(result);
      return result;
    } catch (error) {
      log.warn('sync: ordini aperti non letti', error);
      if (!isStopped) engine.noteServerReached(serverAnswered(error));
      return null;
    }
  }

  function onStatus({ pending }: { pending: number }): void {
    const isDrained = pending === 0;
    // A single command has left before anybody counts it. If it was refused, the order still shows what it was to change.
    const hasJustDrained = isDrained && (!wasDrained || deps.hasGivenUpSince(settledSince));
    wasDrained = isDrained;
    if (isDrained) putOff = 0;
    if (!hasJustDrained) return;
    hasDrained = true;
    if (mayPull()) void run(null);
  }

  let wasLinkedToMother = currentLinkState() === 'mother';
  const stops = [
    engine.subscribe(onStatus),
    deps.onForeground(() => void want('full')),
    subscribeLinkState((state) => {
      const isLinkedToMother = state === 'mother';
      if (wasLinkedToMother && !isLinkedToMother) void want('full');
      wasLinkedToMother = isLinkedToMother;
    }),
  ];
  const timer = setInterval(() => void want('periodic'), PULL_INTERVAL_MS);
  pullWanted();

  return () => {
    isStopped = true;
    clearInterval(timer);
    for (const stop of stops) stop();
  };
}

function logPutOff(pending: number, canLeave: boolean): void {
  if (canLeave) {
    log.info('sync: giro rimandato, la coda si sta svuotando', `${pending} in attesa`);
  } else {
    const stuck = 'sync: coda incuneata dietro un comando segnalato — il giro si fa lo stesso';
    log.warn(stuck, `${pending} in coda, nessuno spedibile`);
  }
}

function logPulled({ applied, skipped, closed }: PulledOrders): void {
  if (applied.length + skipped.length + closed.length === 0) return;
  log.info(
    'sync: ordini aperti letti dal server',
    `${applied.length} applicati`,
    `${skipped.length} saltati (gesti locali in coda)`,
    `${closed.length} chiusi (spariti dagli aperti del server)`,
  );
}
