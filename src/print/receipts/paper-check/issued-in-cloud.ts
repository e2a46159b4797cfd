import type { ServerReceipt } from '../../../api/operations/payments/receipts';
import { formatPrintedNumber } from '../../../domain/payments/printed-fiscal-number';
import { serverKindOf } from '../../fiscal/admission/old-document';
import { isUploadableKind } from '../../ledger/ledger-entry';
import type { FiscalNumbers } from '../../ledger/ledger-moves';
import type { HubEntry } from '../../stack/hub-entry';
import type { HubLedger } from '../../stack/hub-ledger';

type StateInCloud = Pick<
  ServerReceipt,
  'kind' | 'status' | 'fiscalNumber' | 'zRepNumber' | 'fiscalDate' | 'printerSerial'
>;

interface Cloud {
  /** The documents of a payment. */
  query(paymentId: string): Promise<readonly StateInCloud[]>;
  onError?(error: unknown): void;
}

export interface IssuedDocument {
  /** As on paper: "0012-0034". */
  code: string;
  numbers: FiscalNumbers;
}

/** The numbers under which the cloud has the document already; null when it hasn't, or doesn't answer. */
export async function checkServerReceipt({
  entry,
  query,
  onError,
}: Cloud & { entry: Pick<HubEntry, 'kind' | 'subjectId'> }): Promise<IssuedDocument | null> {
  if (!isUploadableKind(entry.kind)) return null;
  const known = await query(entry.subjectId).catch((error: unknown) => {
    onError?.(error);
    return [];
  });
  const issued = known.find(({ kind, status }) => kind === serverKindOf(entry) && status === 'issued');
  if (!issued?.fiscalNumber || !issued.zRepNumber) return null;
  const { fiscalNumber, zRepNumber, fiscalDate, printerSerial } = issued;
  return {
    code: formatPrintedNumber({ fiscalNumber, zRepNumber }),
    numbers: {
      fiscalNumber,
      zRepNumber,
      ...(fiscalDate && { fiscalDate }),
      ...(printerSerial && { printerSerialNumber: printerSerial }),
    },
  };
}

/** Spares somebody the look at the paper where the cloud knows better. */
export async function closeIfServerIssued({
  entryId,
  ledger,
  ...cloud
}: Cloud & {
  entryId: string;
  ledger: Pick<HubLedger, 'needsCheck' | 'markRecordedOnServer'>;
}): Promise<IssuedDocument | null> {
  const find = () => ledger.needsCheck().find(({ id }) => id === entryId);
  const entry = find();
  const issued = entry ? await checkServerReceipt({ entry, ...cloud }) : null;
  // Somebody may have answered while the cloud was asked.
  if (!issued || !find()) return null;
  ledger.markRecordedOnServer(entryId, issued.numbers);
  return issued;
}
