import type { ServerRtDocument } from '../../api/operations/payments/receipts';
import type { FiscalAdapter } from '../../printers/fiscal/fiscal-adapter';
import type { RtCounters } from '../../printers/fiscal/readings/records';
import type { ForClosure } from '../fiscal/create-fiscal-side';
import { closeNeedsCheckAsEmitted, requeueNeedsCheck } from '../fiscal/run/settle-by-counters';
import { ledgerSetAmountIfUnknown } from '../ledger/ledger-moves';
import { ledgerFiscalRowsOn, ledgerUnsentFiscal } from '../ledger/ledger-reads';
import { noteLedger } from '../stack/note-ledger';
import type { StackCore } from '../stack/stack-core';
import type { RtDocument } from './match-documents';
import type { ReconciliationDeps } from './reconciliation';
import { runnerJobOf } from './runner-job';

interface Printers {
  readCounters(rt: string): Promise<RtCounters>;
  forClosure: Pick<ForClosure, 'queue' | 'withAdapter' | 'noteRequeuedVoid'>;
  server: { documentContent(locationId: string, url: string): Promise<ServerRtDocument | null> };
}

const ASKS_ONLY = { asksOnly: true, checksSettings: false };
const NOT_EMITTED = 'non uscito secondo la quadratura: torna in coda';

/** The ledger and the printers of a running stack, for a check of the one against the others. `now` is the ledger's time. */
export function createReconciliationDeps(
  core: StackCore,
  now: () => Date,
  { readCounters, forClosure: { queue, withAdapter, noteRequeuedVoid }, server }: Printers,
): ReconciliationDeps {
  const { db, locationId, sleep } = core;

  return {
    now,
    sleep,
    queue: queue.status,
    readCounters,

    async readDocument(rt, zNumber, number, date) {
      const ask = async (adapter: FiscalAdapter) => adapter.readDocumentLink?.(zNumber, number, date);
      const link = await withAdapter(rt, ask, ASKS_ONLY);
      if (link?.kind === 'not_ready') return 'not_found';
      if (link?.kind !== 'link') return null;
      const content = await server.documentContent(locationId, link.url);
      return content && documentOf(content);
    },

    jobsOn: (rt, serial) =>
      ledgerFiscalRowsOn(db, rt, serial).flatMap(({ entry, ...closing }) => runnerJobOf(entry, closing) ?? []),
    unsent: (since, before) =>
      ledgerUnsentFiscal(db, locationId, since, before).flatMap((entry) => runnerJobOf(entry) ?? []),

    markEmitted({ id, status }, { zNumber, number, fiscalDate, amountCents, serialNumber: printerSerialNumber }) {
      // Without it the cloud would never take the document.
      if (!printerSerialNumber) return false;
      if (amountCents !== null) {
        noteLedger('setAmountIfUnknown', () => ledgerSetAmountIfUnknown(db, id, amountCents));
      }
      const numbers = { fiscalNumber: String(number), zRepNumber: String(zNumber), printerSerialNumber };
      closeNeedsCheckAsEmitted(core, { id, status }, { ...numbers, fiscalDate: fiscalDate ?? undefined });
      return true;
    },
    requeue(job, found) {
      if (job.kind === 'void') noteRequeuedVoid(job.id, found);
      requeueNeedsCheck(core, job, NOT_EMITTED);
    },
  };
}

const METHODS: Partial<Record<string, RtDocument['fingerprint']['method']>> = {
  cash: 'cash',
  card: 'card',
  ticket: 'ticket',
};

const documentOf = ({ number, kind, voidOf, issuedAt, items, totalCents, method }: ServerRtDocument): RtDocument => ({
  number,
  kind: kind === 'void' ? 'void' : 'sale',
  voidOf,
  issuedAt,
  fingerprint: { items, totalCents, method: METHODS[method ?? ''] ?? 'other' },
});
