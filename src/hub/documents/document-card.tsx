import { StyleSheet, View, type ViewStyle } from 'react-native';
import { dayHhmm } from '../../print/texts/describe-job';
import { houseNow } from '../../store/server-clock';
import { PosButton } from '../../ui/kit/controls/pos-button';
import { Row } from '../../ui/kit/layout/row';
import { formatEuro } from '../../ui/kit/text/euro';
import { PosText } from '../../ui/kit/text/pos-text';
import { colors, spacing, stroke } from '../../ui/kit/theme';
import { isDecision, type PaymentRow } from './document-rows';
import type { OfferedAction, RowActionName } from './row-actions';

interface DocumentCardProps {
  row: PaymentRow;
  isFirst: boolean;
  /** Keeps taps off while it has just moved. */
  shield: ViewStyle | undefined;
  /** Why it failed. */
  reason: string | null;
  actions: readonly OfferedAction[];
  onAct: (action: RowActionName) => void;
}

export function DocumentCard({ row: { entry, status }, isFirst, shield, reason, actions, onAct }: DocumentCardProps) {
  const { kind, urgentAt, amountCents, jobAt } = entry;
  const title = [kind === 'void' ? 'Annullo' : 'Scontrino', STATUS_TEXT[status], urgentAt && 'urgente'];
  return (
    <View style={[!isFirst && styles.below, shield]}>
      <PosText weight="medium">{title.filter(Boolean).join(' · ')}</PosText>
      <PosText variant="caption" tone="muted">
        {`${amountCents === null ? '' : `${formatEuro(amountCents)} · `}${dayHhmm(jobAt, houseNow())}`}
      </PosText>
      {reason !== null && (
        <PosText variant="caption" {...(isDecision(entry) ? URGENT : PLAIN)}>
          {reason}
        </PosText>
      )}
      {actions.length > 0 && (
        <Row wrap style={styles.actions}>
          {actions.map(({ name, label, offReason }) => (
            <PosButton
              key={name}
              label={label}
              variant="outlined"
              color="neutral"
              disabledReason={offReason}
              onPress={() => onAct(name)}
            />
          ))}
        </Row>
      )}
    </View>
  );
}

const STATUS_TEXT: Record<PaymentRow['status'], string> = {
  needs_check: 'da verificare',
  failed: 'fallito',
  queued: 'in coda',
};

const URGENT = { tone: 'danger', weight: 'medium' } as const;
const PLAIN = { tone: 'muted' } as const;

const styles = StyleSheet.create({
  below: { paddingTop: spacing.md, borderTopWidth: stroke.thin, borderTopColor: colors.hairline },
  actions: { marginTop: spacing.sm },
});
