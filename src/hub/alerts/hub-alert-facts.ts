import type { HubEntry } from '../../print/stack/hub-entry';
import type { NotRecordedDocument } from '../../print/stack/hub-ledger';

/** What an alert tells of a print job. */
export type HubJob = Pick<HubEntry, 'id' | 'kind' | 'amountCents' | 'jobAt'>;
/** Printed, but the cloud doesn't know it yet. */
export type NotRecorded = Pick<NotRecordedDocument, 'refusal' | 'awaitingUser'>;

export interface MissingDigitalCopy {
  kind: string;
  fiscalNumber: string | null;
  failedAt: string | null;
  reason: string;
}

/** What the till found when it looked at the digital receipt of a fiscal printer. */
export interface RtSettingAlert {
  printerName: string;
  outcome: 'refused' | 'not_applied' | 'kept' | 'unread' | 'reapplied';
  detail: string | null;
  at: string | null;
}
