import { counted } from '../../../domain/counted';
import { messageOf } from '../../../domain/message-of';
import { isJobTooOld } from '../../../print/fiscal/job-age';
import { isHouseTimeSure } from '../../../store/server-clock';
import { isUploadableKind } from '../../../print/ledger/ledger-entry';
import {
  LEDGER_REASON_PREVIOUS_DAY,
  LEDGER_REASON_SERVER_UNCERTAIN,
  LEDGER_REASON_TOO_OLD,
} from '../../../print/ledger/ledger-reasons';
import type { HubEntry } from '../../../print/stack/hub-entry';
import type { HubDeps } from '../hub-deps';
import { done, refused, type HubCommandOutcome } from './command-outcome';

/** Nobody but the operator decides about these. */
const DECIDED_BY_HAND: readonly (string | null)[] = [
  LEDGER_REASON_TOO_OLD,
  LEDGER_REASON_PREVIOUS_DAY,
  LEDGER_REASON_SERVER_UNCERTAIN,
];

type Fate = 'requeued' | 'skippedTooOld' | 'notFiscalHub' | { failure: string };

/** Offers jobs of the ledger to their printers again. The label says which. */
export async function requeueJobs(hub: HubDeps, label: string, jobs: readonly HubEntry[]): Promise<HubCommandOutcome> {
  const drivesNone = hub.fiscalPrinters.length === 0;
  const { queue, ledger, jobWindowMinutes } = hub;

  /** Its queue refuses it for its age, and notes that in the ledger. */
  const isRefusedForAge = ({ id, kind, jobAt }: HubEntry) =>
    isHouseTimeSure() &&
    !isUploadableKind(kind) &&
    !ledger.isAwaitingAdmitted(id) &&
    isJobTooOld(jobAt, hub.now(), jobWindowMinutes);

  async function offer(job: HubEntry): Promise<Fate> {
    if (DECIDED_BY_HAND.includes(job.error)) return 'skippedTooOld';
    if (drivesNone && isUploadableKind(job.kind)) return 'notFiscalHub';
    try {
      const fate = isRefusedForAge(job) ? 'skippedTooOld' : 'requeued';
      await queue.enqueue(job, { waitForOutcome: false });
      return fate;
    } catch (error) {
      return { failure: messageOf(error) };
    }
  }

  const fates = await Promise.all(jobs.map(offer));
  const count = (fate: Fate) => fates.filter((each) => each === fate).length;
  const failures = fates.flatMap((fate) => (typeof fate === 'object' ? fate.failure : []));
  const [requeued, skippedTooOld, notFiscalHub] = [count('requeued'), count('skippedTooOld'), count('notFiscalHub')];
  const failed = failures.length;
  const detail = { requeued, skippedTooOld, notFiscalHub, failed, windowMinutes: jobWindowMinutes };
  if (failed + skippedTooOld === 0) return done(detail);
  const parts = [
    `${label}: ${requeuedText(requeued, notFiscalHub)}`,
    skippedTooOld > 0 &&
      `${counted(skippedTooOld, 'respinto perché più vecchio', 'respinti perché più vecchi')} di ${jobWindowMinutes} minuti`,
    failed > 0 && counted(failed, 'non ri-accodabile', 'non ri-accodabili'),
    failures[0],
  ];
  return refused(parts.filter(Boolean).join(' · '), detail);
}

/** What became of the jobs, as the hub's page says it too. */
export function requeuedText(requeued: number, notFiscalHub: number): string {
  const isOne = requeued === 1;
  if (notFiscalHub === 0) return isOne ? '1 rimesso in coda' : `${requeued} rimessi in coda`;
  const sheets = isOne ? '1 comanda rimessa in coda' : `${requeued} comande rimesse in coda`;
  return `${sheets} · gli scontrini si riemettono dall’hub fiscale`;
}
