import { counted } from '../../domain/counted';
import { formatCents } from '../../domain/money/cents';
import { hhmm } from '../../print/texts/describe-job';
import { MAKES } from '../../printers/fiscal/makes';
import type { FiscalVendor } from '../../printers/fiscal/printer-config';
import type { RtInfo } from '../../printers/fiscal/readings/records';

export interface RtInfoRow {
  /** No two of a sheet are the same. */
  label: string;
  value: string;
  note?: string;
}

type Field = Exclude<keyof RtInfo, 'readAt' | 'unreadable' | 'dailyRefundCents' | 'dailyVoidCents' | 'departments'>;
type Rows = { [F in Field]: { label: string; show?: (value: NonNullable<RtInfo[F]>) => string } };

const UNREAD = 'non letto';

/** A text that is no date stays as the printer wrote it. */
const italianDay = (text: string) => text.replace(/^(\d{4})-(\d\d)-(\d\d).*$/s, '$3/$2/$1');

const ROWS: Rows = {
  serialNumber: { label: 'Matricola' },
  firmware: { label: 'Firmware' },
  rtDateTime: {
    label: 'Data e ora della RT',
    show: (text) => text.replace(/^(\d{4})-(\d\d)-(\d\d)[T ](\d\d:\d\d).*$/s, '$3/$2/$1 $4'),
  },
  dayOpen: { label: 'Giornata fiscale', show: (isOpen) => (isOpen ? 'aperta' : 'chiusa') },
  lastZNumber: { label: 'Ultima chiusura (Z) n.' },
  lastZDate: {
    label: 'Ultima chiusura (Z) del',
    show: (text) => text.replace(/^(\d\d)(\d\d)(\d{4})$/, '$1/$2/$3'),
  },
  lastDocumentNumber: { label: 'Ultimo documento n.' },
  dailyTotalCents: { label: 'Totale di oggi', show: formatCents },
  dailyDocumentCount: { label: 'Documenti di oggi' },
  grandTotalCents: { label: 'Gran totale', show: formatCents },
  pendingAdeFiles: { label: 'File da inviare all’Agenzia' },
  rejectedAdeFiles: { label: 'File rifiutati dall’Agenzia' },
  certificateExpiry: { label: 'Scadenza certificato', show: italianDay },
  periodicCheckDue: { label: 'Prossima verifica periodica', show: italianDay },
  ereceipt: { label: 'Scontrino digitale', show: ereceiptText },
};

function ereceiptText({ enabled, pending, rejected }: NonNullable<RtInfo['ereceipt']>): string {
  if (!enabled) return 'non attivo';
  const parts = [
    'attivo',
    pending !== null && `${pending} da inviare`,
    rejected !== null && counted(rejected, 'rifiutato', 'rifiutati'),
  ];
  return parts.filter(Boolean).join(' · ');
}

/** What a fiscal printer said of itself, and what it couldn't say. */
export function rtInfoRows(info: RtInfo, vendor: FiscalVendor | null): RtInfoRow[] {
  const unread = (field: keyof RtInfo, label: string) =>
    info.unreadable.includes(field) ? [{ label, value: UNREAD }] : [];

  function rowOf<F extends Field>(field: F): RtInfoRow[] {
    const { label, show = String }: Rows[F] = ROWS[field];
    const value = info[field];
    if (value === null || value === undefined) return unread(field, label);
    const note = vendor && MAKES[vendor].infoNotes[field];
    return [{ label, value: show(value as NonNullable<RtInfo[F]>), ...(note && { note }) }];
  }

  const departments =
    info.departments?.map(({ department, vatBasisPoints }) => ({
      label: `Reparto ${department}`,
      value: `IVA ${String(vatBasisPoints / 100).replace('.', ',')}%`,
    })) ?? unread('departments', 'Reparti e IVA');
  const { ereceipt: _last, ...others } = ROWS;
  return [
    ...(Object.keys(others) as Field[]).flatMap(rowOf),
    ...departments,
    ...rowOf('ereceipt'),
    { label: 'Letto alle', value: hhmm(info.readAt) },
  ];
}
