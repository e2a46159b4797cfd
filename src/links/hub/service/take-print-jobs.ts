import { isRecord, parseJson, type JsonObject } from '../../../domain/json';
import { filledText } from '../../../domain/json-shape';
import { isReceiptUrgentMessage } from '../../../domain/payments/receipt-job/urgent-message';
import { log } from '../../../platform/log';
import { isUploadableKind } from '../../../print/ledger/ledger-entry';
import type { HubEntry } from '../../../print/stack/hub-entry';
import { markCommandPrinted, wasCommandPrinted } from '../../../sync/outbox/printed-commands';
import { terminalOrderTicketsTopic, terminalPaymentsTopic } from '../../iot/topics';
import type { HubDeps } from '../hub-deps';

/** What the cloud sends again and again until it hears that the till has it. */
interface Acknowledgement {
  topic: string;
  body: JsonObject;
}

/** The job as it came, which the ledger keeps, and what it says. */
function readJob(message: unknown): { payload: string; facts: JsonObject } {
  const isText = typeof message === 'string';
  const facts = isText ? parseJson(message) : message;
  return { payload: isText ? message : JSON.stringify(message), facts: isRecord(facts) ? facts : {} };
}

async function acknowledge({ publish }: HubDeps, id: string, { topic, body }: Acknowledgement, problem: string) {
  await publish(`${topic}/ack/${id}`, body, { retain: true }).catch((error: unknown) => log.warn(problem, id, error));
}

/** Once it is in the ledger the job is this till's, whatever happens: only then does the cloud hear so. */
async function ingest(hub: HubDeps, job: HubEntry, acknowledgement: Acknowledgement): Promise<void> {
  hub.ledger.upsertQueued(job);
  await acknowledge(hub, job.id, acknowledgement, 'hub: ack non partito, si stampa lo stesso');
  // Whoever issued a receipt voids it, also when another till is the hub by now.
  const isOwnVoid = job.kind === 'void' && hub.ledger.printerIdOf(job.subjectId) !== null;
  // The cloud has made this till the hub, and the till doesn't know yet: the job goes on once it has read so.
  if (isUploadableKind(job.kind) && !isOwnVoid && hub.fiscalPrinters.length === 0) return hub.onCatalogChanged();
  await hub.queue.enqueue(job);
}

type Take = (hub: HubDeps, message: unknown) => Promise<void>;

/** Whatever is wrong with one message, the next is heard. */
const taking =
  (problem: string, take: Take): Take =>
  (hub, message) =>
    take(hub, message).catch((error: unknown) => log.error(problem, error));

/** A kitchen sheet that the cloud leaves to this till. */
export const onOrderTicket = taking('hub: comanda non presa in carico', async (hub, message) => {
  const { payload, facts } = readJob(message);
  const id = filledText(facts.dedupKey);
  const jobAt = filledText(facts.firedAt);
  if (id === null || jobAt === null) return log.warn('hub: comanda illeggibile, scartata');

  const { db, locationId, terminalId } = hub;
  const acknowledgement = { topic: terminalOrderTicketsTopic(locationId, terminalId), body: { dedupKey: id } };
  const commandId = filledText(facts.commandId);
  if (commandId !== null) {
    if (wasCommandPrinted(db, commandId, 'local')) {
      log.info('hub: comanda già stampata da questa cassa, solo ack', commandId);
      return acknowledge(hub, id, acknowledgement, 'hub: ack non partito');
    }
    // A handheld's gesture may still come by the local network: it has nothing left to print.
    markCommandPrinted(db, commandId, hub.now().toISOString(), 'server');
  }
  const kind = facts.kind === 'course' ? 'course' : 'order_ticket';
  await ingest(hub, { id, kind, subjectId: id, amountCents: null, payload, jobAt, error: null }, acknowledgement);
});

/** A fiscal document that the cloud leaves to this till, or its word that a guest waits for one. */
export const onPayment = taking('hub: scontrino non preso in carico', async (hub, message) => {
  const { payload, facts } = readJob(message);
  if (isReceiptUrgentMessage(facts)) {
    const { paymentId, requestedAt } = facts.urgent;
    const isFirst = hub.queue.expedite(paymentId, requestedAt);
    return log.info('hub: «mi serve subito»', paymentId, isFirst ? 'passa davanti' : 'niente da accelerare');
  }
  const paymentId = filledText(facts.paymentId);
  const jobAt = filledText(facts.timestamp);
  if (paymentId === null || jobAt === null) return log.warn('hub: scontrino illeggibile, scartato');

  const isVoid = facts.action === 'void_receipt';
  const amountCents = isRecord(facts.document) ? facts.document.amountCents : null;
  const job: HubEntry = {
    id: isVoid ? `${paymentId}_void` : paymentId,
    kind: isVoid ? 'void' : 'receipt',
    subjectId: paymentId,
    amountCents: Number.isFinite(amountCents) ? Number(amountCents) : null,
    payload,
    jobAt,
    error: null,
  };
  const topic = terminalPaymentsTopic(hub.locationId, hub.terminalId);
  await ingest(hub, job, { topic, body: { paymentId, correlationId: facts.correlationId } });
});
