import { StyleSheet, View } from 'react-native';
import type { RemoteLine } from '../../../../../api/operations/works/works';
import { formatCents } from '../../../../../domain/money/cents';
import { lineQuantityLabel } from '../../../../../domain/works/quantities';
import { PosButton } from '../../../../../ui/kit/controls/pos-button';
import { PosPressable } from '../../../../../ui/kit/controls/pos-pressable';
import { MIN_TARGET_DP } from '../../../../../ui/kit/sizes';
import { PosText } from '../../../../../ui/kit/text/pos-text';
import { spacing } from '../../../../../ui/kit/theme';
import { SectionCard, type OnSectionLayout } from '../../section-kit/section-card';
import { hourBankOverrunAction, hourBankOverrunText } from './line-texts';

interface LineProps {
  canEdit: boolean;
  canSeePrices: boolean;
  busy: boolean;
  onEdit: (line: RemoteLine) => void;
  /** Puts what the package doesn't cover on the invoice. */
  onSplit: (lineId: string) => void;
}

interface ServiziSectionProps extends LineProps {
  lines: readonly RemoteLine[];
  /** Which hours nobody pays for yet, and whose may be missing. */
  unbilled: string | null;
  onAdd: () => void;
  onLayout: OnSectionLayout;
}

/** Services, materials and labour of a work. */
export function ServiziSection({ lines, unbilled, onAdd, onLayout, ...given }: ServiziSectionProps) {
  const add = <PosButton label="Aggiungi" leadingIcon="plus" variant="outlined" color="neutral" onPress={onAdd} />;
  return (
    <SectionCard title="Servizi" onLayout={onLayout} action={given.canEdit && add}>
      {lines.length === 0 && <PosText tone="muted">Nessuna riga.</PosText>}
      {lines.map((line) => (
        <Line key={line.id} line={line} {...given} />
      ))}
      {unbilled && <PosText tone="warning">{unbilled}</PosText>}
    </SectionCard>
  );
}

function Line({ line, canEdit, canSeePrices, busy, onEdit, onSplit }: LineProps & { line: RemoteLine }) {
  const quantity = lineQuantityLabel(line);
  const overrun = line.hourBankOverrun;
  return (
    <View>
      <PosPressable
        accessibilityRole="button"
        accessibilityLabel={`${line.name}, ${quantity}`}
        disabled={!canEdit}
        onPress={() => onEdit(line)}
        style={styles.line}
      >
        <View style={styles.name}>
          <PosText numberOfLines={2}>{line.name}</PosText>
          {canSeePrices && line.amountCents !== null && (
            <PosText variant="caption" tone="muted">
              {formatCents(line.amountCents)}
            </PosText>
          )}
        </View>
        <PosText weight="medium">{quantity}</PosText>
      </PosPressable>
      {overrun && (
        <PosText variant="caption" tone="warning">
          {hourBankOverrunText(overrun)}
        </PosText>
      )}
      {overrun && canEdit && (
        <PosButton
          label={hourBankOverrunAction(overrun)}
          variant="outlined"
          color="warning"
          disabledReason={busy ? 'Un attimo…' : null}
          onPress={() => onSplit(line.id)}
          style={styles.split}
        />
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  line: { flexDirection: 'row', alignItems: 'center', gap: spacing.md, minHeight: MIN_TARGET_DP },
  name: { flex: 1 },
  split: { alignSelf: 'flex-start', marginTop: spacing.xs },
});
