import type { HubDeps } from '../../links/hub/hub-deps';
import { isUploadableKind } from '../../print/ledger/ledger-entry';
import { isForOperator, LEDGER_REASON_LOTTERY_REFUSED } from '../../print/ledger/ledger-reasons';
import type { HubEntry } from '../../print/stack/hub-entry';

export const DOCUMENTS_QUEUED_SHOWN = 100;

/** A receipt or a void that isn't through. */
export interface PaymentRow {
  entry: HubEntry;
  status: 'needs_check' | 'failed' | 'queued';
}

export const isDecision = ({ error }: HubEntry): boolean =>
  isForOperator(error) || error === LEDGER_REASON_LOTTERY_REFUSED;

export const latestFirst = (one: HubEntry, other: HubEntry): number =>
  one.jobAt === other.jobAt ? 0 : one.jobAt < other.jobAt ? 1 : -1;

/** What waits for somebody's decision first. */
export function paymentRows({
  ledger,
}: {
  ledger: Pick<HubDeps['ledger'], 'needsCheck' | 'failed' | 'queuedRecent'>;
}): PaymentRow[] {
  const rowsOf = (status: PaymentRow['status'], jobs: readonly HubEntry[]) =>
    jobs.filter(({ kind }) => isUploadableKind(kind)).map((entry) => ({ entry, status }));
  return [
    ...rowsOf('needs_check', ledger.needsCheck()),
    ...rowsOf('failed', ledger.failed()),
    ...rowsOf('queued', ledger.queuedRecent(DOCUMENTS_QUEUED_SHOWN)),
  ].sort(
    ({ entry: one }, { entry: other }) =>
      Number(isDecision(other)) - Number(isDecision(one)) || latestFirst(one, other),
  );
}
