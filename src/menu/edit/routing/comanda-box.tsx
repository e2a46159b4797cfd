import { StyleSheet, View } from 'react-native';
import type { CatalogDepartment } from '../../../store/catalogue/records';
import { PosPressable } from '../../../ui/kit/controls/pos-pressable';
import { Field } from '../../../ui/kit/forms/field';
import { Row } from '../../../ui/kit/layout/row';
import { MIN_TARGET_DP } from '../../../ui/kit/sizes';
import { PosIcon } from '../../../ui/kit/text/pos-icon';
import { PosText } from '../../../ui/kit/text/pos-text';
import { colors, radius, shape, spacing, stroke } from '../../../ui/kit/theme';
import type { ComandaSummary } from './ticket-preview';

interface ComandaBoxProps {
  summary: ComandaSummary;
  onPress(): void;
}

export const NO_PRINTER = 'Nessuna stampante su questa cassa';
export const ON_NO_TICKET = 'Non esce in nessuna comanda';

export function ComandaBox({ summary: { primary, secondary, printers }, onPress }: ComandaBoxProps) {
  const isNowhere = primary.length + secondary.length === 0;
  return (
    <Field label="Comanda" tone="muted">
      <PosPressable
        accessibilityRole="button"
        accessibilityLabel="Dove esce la comanda"
        onPress={onPress}
        style={styles.box}
      >
        {isNowhere ? (
          <PosText tone="muted" style={styles.rows}>
            {ON_NO_TICKET}
          </PosText>
        ) : (
          <View style={styles.rows}>
            <RoleRow label="Principale" departments={primary} isPrimary />
            <RoleRow label="Secondario" departments={secondary} />
            <Row center wrap gap="xs">
              <PosIcon name="printer" tone="muted" />
              <PosText variant="caption" tone="muted" style={styles.printers}>
                {printers.join(' · ') || NO_PRINTER}
              </PosText>
            </Row>
          </View>
        )}
        <PosIcon name="chevron-right" tone="muted" />
      </PosPressable>
    </Field>
  );
}

interface RoleRowProps {
  label: string;
  departments: readonly CatalogDepartment[];
  isPrimary?: boolean;
}

const RoleRow = ({ label, departments, isPrimary = false }: RoleRowProps) => (
  <Row center wrap gap="xs">
    <PosText variant="caption" tone="muted" style={styles.role}>
      {label}
    </PosText>
    {departments.length === 0 && <PosText variant="caption">Nessuno</PosText>}
    {departments.map(({ id, name }) => (
      <View key={id} style={[styles.chip, isPrimary ? styles.primary : styles.secondary]}>
        <PosText variant="caption" style={isPrimary ? styles.onPrimary : styles.onSecondary}>
          {name}
        </PosText>
      </View>
    ))}
  </Row>
);

const styles = StyleSheet.create({
  box: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.sm,
    minHeight: MIN_TARGET_DP,
    padding: spacing.sm,
    borderWidth: stroke.thin,
    borderColor: colors.border,
    borderRadius: shape.tile,
  },
  rows: { flex: 1, gap: spacing.xs },
  role: { width: 2 * MIN_TARGET_DP },
  printers: { flexShrink: 1 },
  chip: { paddingHorizontal: spacing.sm, paddingVertical: 2, borderRadius: radius.full },
  primary: { backgroundColor: colors.ink },
  onPrimary: { color: colors.onAccent },
  secondary: { backgroundColor: colors.primaryWash },
  onSecondary: { color: colors.primaryDeep },
});
