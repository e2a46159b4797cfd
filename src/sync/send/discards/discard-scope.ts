import type { LocalDb } from '../../../store/local-db';
import { RETRIES_EXHAUSTED_RULE, SEND_INTERRUPTED_RULE } from '../../outbox/queue/command-state';
import { laneCompanionKinds, laneCompanions } from '../../outbox/queue/outbox-queries';
import { ORDER_LANE_KINDS } from './discardable-kinds';

/** A flagged command, as far as its discarding goes. */
export interface FlaggedCommand {
  id: string;
  kind: string;
  orderId: string | null;
  rule: string | null;
}

/** What a discard does to the rest of the lane. */
export interface DiscardScope {
  /** The cloud will never have the order, so what was done on it goes too. */
  takesTheOrder: boolean;
  along: number;
  kept: number;
}

export interface KindCount {
  kind: string;
  count: number;
}

/** The same by kind. The office receives it as it stands. */
export interface DiscardPreview {
  takesTheOrder: boolean;
  behind: number;
  along: KindCount[];
  kept: KindCount[];
}

/** Whoever gave up on these never learnt whether the cloud has the order. */
const SAYS_NOTHING_OF_THE_ORDER: ReadonlySet<string | null> = new Set([SEND_INTERRUPTED_RULE, RETRIES_EXHAUSTED_RULE]);

function takesTheOrder({ kind, rule }: FlaggedCommand): boolean {
  if (kind === 'createOrder') return !SAYS_NOTHING_OF_THE_ORDER.has(rule);
  return rule === 'order_not_found' && kind !== 'recordPayment';
}

/** The lane of the order that goes with the command; null when the order stays. */
export const laneTakenBy = (flagged: FlaggedCommand): string | null =>
  takesTheOrder(flagged) ? flagged.orderId : null;

export function discardScopeOf(db: LocalDb, flagged: FlaggedCommand): DiscardScope {
  const lane = laneTakenBy(flagged);
  if (lane === null) return { takesTheOrder: false, along: 0, kept: 0 };
  return { takesTheOrder: true, ...laneCompanions(db, flagged.id, lane, ORDER_LANE_KINDS) };
}

export function discardPreviewOf(db: LocalDb, flagged: FlaggedCommand): DiscardPreview {
  const preview: DiscardPreview = { takesTheOrder: laneTakenBy(flagged) !== null, behind: 0, along: [], kept: [] };
  if (flagged.orderId === null) return preview;
  for (const { kind, total, movable } of laneCompanionKinds(db, flagged.id, flagged.orderId)) {
    preview.behind += total;
    if (!preview.takesTheOrder) continue;
    const along = ORDER_LANE_KINDS.has(kind) ? movable : 0;
    if (along > 0) preview.along.push({ kind, count: along });
    if (total > along) preview.kept.push({ kind, count: total - along });
  }
  return preview;
}
