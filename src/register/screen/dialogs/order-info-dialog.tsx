import { elapsedSince, type ElapsedSpan } from '../../../domain/time/elapsed';
import { orderNumberText } from '../../../orders/order-texts';
import { ruleText } from '../../../sync/refusals/rule-text';
import { PosButton } from '../../../ui/kit/controls/pos-button';
import { PosDialog } from '../../../ui/kit/surfaces/pos-dialog';
import { PosText } from '../../../ui/kit/text/pos-text';
import type { RegisterSnapshot } from '../register-snapshot';

export interface OrderInfoDialogProps {
  /** Since when it has been open; null while it isn't. */
  openedAt: Date | null;
  place: string;
  snapshot: RegisterSnapshot;
  /** When the cloud last had a word on the order. The snapshot may be older: it is kept while the order looks the same. */
  serverUpdatedAt: string | null;
  /** Only for an operator who may write. */
  onChangeTable?: () => void;
  onDismiss: () => void;
}

/** What there is to know about the order as a whole. */
export function OrderInfoDialog({
  openedAt,
  place,
  snapshot,
  serverUpdatedAt,
  onChangeTable,
  onDismiss,
}: OrderInfoDialogProps) {
  const { order, laneWedged, wedgedRule } = snapshot;
  return (
    <PosDialog
      visible={openedAt !== null}
      title={place}
      onDismiss={onDismiss}
      cancel={<PosButton label="Chiudi" variant="outlined" color="neutral" onPress={onDismiss} />}
      actions={onChangeTable && <PosButton label="Cambia tavolo" onPress={onChangeTable} />}
    >
      <PosText>{orderNumberText(order?.displayNumber ?? null)}</PosText>
      <PosText variant="caption" tone="muted">
        {openedAt && lastSyncText(serverUpdatedAt, openedAt)}
      </PosText>
      {laneWedged && <PosText tone="danger">{wedgedText(wedgedRule)}</PosText>}
    </PosDialog>
  );
}

const AGES: Record<ElapsedSpan['unit'], (count: number) => string> = {
  seconds: () => 'poco fa',
  minutes: (count) => `${count} min fa`,
  hours: (count) => `${count} h fa`,
  days: (count) => `${count} g fa`,
};

export function lastSyncText(serverUpdatedAt: string | null, now: Date): string {
  const age = serverUpdatedAt === null ? null : elapsedSince(new Date(serverUpdatedAt), now);
  if (age === null) return 'mai sincronizzato: vive solo su questa cassa';
  return `ultima sincronizzazione ${AGES[age.unit](age.value)}`;
}

const wedgedText = (rule: string | null) =>
  rule === null
    ? 'Questo ordine è fermo: un comando è stato segnalato, e niente riparte finché qualcuno non interviene.'
    : `Questo ordine è fermo: ${ruleText(rule)} Niente riparte finché qualcuno non interviene.`;
