import { parseJson } from '../../../domain/json';
import { messageOf } from '../../../domain/message-of';
import { DiskError } from '../../../store/db/disk-error';
import { log } from '../../../platform/log';
import { readTerminalClaimLost } from '../../../store/settings/session-choice';
import { recordJob } from '../../ledger/record-job';
import type { HubEntry } from '../../stack/hub-entry';
import type { StackCore } from '../../stack/stack-core';
import { CLAIM_LOST_TEXT, STOPPED_TEXT } from '../../texts/off-reasons';
import { printersForJob, usableFiscalPrinters } from '../printers/own-printers';

export type EmitReceiptResult =
  /** The printer is a forecast: another may be free first. */
  { status: 'queued'; printerId: string } | { status: 'already_known' } | { status: 'skipped'; reason: string };

/** Takes on the receipt of a payment taken here, or says why somebody else has to make it. */
export function createReceiptEmitter(core: StackCore): (entry: HubEntry) => EmitReceiptResult {
  const { db, enqueue, isStopped, now } = core;

  return (entry) => {
    const { id, kind, subjectId } = entry;
    const skipped = (reason: string) => ({ status: 'skipped', reason }) as const;
    if (isStopped()) return skipped(STOPPED_TEXT);
    if (kind !== 'receipt') return skipped(`questa cassa emette da sé solo gli scontrini, non «${kind}»`);
    if (id === '' || id !== subjectId) {
      log.warn('emissione in cassa: chiave non utilizzabile, documento lasciato al server', id, subjectId);
      return skipped('questo incasso non porta l’identificativo sotto cui il documento va emesso');
    }
    const printers = printersForJob(core, { kind: 'receipt', ownPayment: true });
    if (printers.length === 0) {
      log.info('emissione in cassa: questa cassa non guida una RT', id);
      return skipped('lo scontrino lo emette la cassa che fa da hub fiscale');
    }
    if (readTerminalClaimLost(db)) {
      log.info('emissione in cassa: la cassa è stata presa da un altro dispositivo', id);
      return skipped(CLAIM_LOST_TEXT);
    }
    const usable = usableFiscalPrinters(printers);
    if (!usable.ok) {
      log.info('emissione in cassa: nessuna RT utilizzabile', id, usable.reason);
      return skipped(usable.reason);
    }
    // The hub of the location can only take it over by the till's own name.
    const payload = JSON.stringify({ ...(parseJson(entry.payload) as object), paymentTerminalId: core.terminalId });
    // The guest pays now, whatever clock the payment was stamped by.
    const own = { ...entry, payload, jobAt: now().toISOString() };
    try {
      if (recordJob(db, own) === 'already_known') return { status: 'already_known' };
    } catch (error) {
      // The gesture that it belongs to is stored with it, or not at all.
      if (error instanceof DiskError) throw error;
      log.warn('emissione in cassa: riga non registrata', id, messageOf(error));
      return skipped(messageOf(error));
    }
    enqueue(own).catch((error) => log.error('emissione in cassa: accodamento non riuscito', id, messageOf(error)));
    return { status: 'queued', printerId: usable.configs[0]!.id };
  };
}
