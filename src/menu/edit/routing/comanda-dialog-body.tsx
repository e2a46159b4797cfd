import { StyleSheet, View } from 'react-native';
import type { DepartmentRole } from '../../../api/schema-enums';
import { joinNames } from '../../../domain/floor/split-names';
import type { CatalogDepartment } from '../../../store/catalogue/records';
import { PosPressable } from '../../../ui/kit/controls/pos-pressable';
import { Row } from '../../../ui/kit/layout/row';
import { Stack } from '../../../ui/kit/layout/stack';
import { useIsWide } from '../../../ui/kit/screen-class';
import { MIN_TARGET_DP } from '../../../ui/kit/sizes';
import { PosText } from '../../../ui/kit/text/pos-text';
import { colors, shape, spacing, stroke } from '../../../ui/kit/theme';
import { NO_PRINTER, ON_NO_TICKET } from './comanda-box';
import type { DepartmentRoles } from './department-roles';
import type { ComandaSheet } from './ticket-preview';

interface ComandaDialogBodyProps {
  productName: string;
  departments: readonly CatalogDepartment[];
  roles: DepartmentRoles;
  printersOf(departmentId: string): readonly string[];
  sheets: readonly ComandaSheet[];
  companionNames: readonly string[];
  onRoleChange(departmentId: string, role: DepartmentRole | null): void;
}

/** Who prepares the product, and beside it what their printers would print. */
export function ComandaDialogBody(props: ComandaDialogBodyProps) {
  const wide = useIsWide();
  const { departments, roles, printersOf, onRoleChange } = props;
  const hasRole = departments.some(({ id }) => roles[id]);
  return (
    <Stack gap="lg" style={wide && styles.beside}>
      <Stack style={wide && styles.half}>
        <PosText variant="caption" tone="muted">
          Reparti: chi lo prepara
        </PosText>
        {departments.length === 0 && <PosText>Nessun reparto di preparazione in questa sede.</PosText>}
        {departments.map(({ id, name }) => (
          <View key={id} style={styles.department}>
            <View>
              <PosText weight="medium">{name}</PosText>
              <PosText variant="caption" tone="muted">
                {printersOf(id).join(', ') || NO_PRINTER}
              </PosText>
            </View>
            <RoleSwitch name={name} role={roles[id] ?? null} onChange={(role) => onRoleChange(id, role)} />
          </View>
        ))}
      </Stack>
      <Stack style={wide && styles.half}>
        {hasRole ? <Preview {...props} /> : <PosText tone="muted">{`${ON_NO_TICKET}.`}</PosText>}
      </Stack>
    </Stack>
  );
}

const ROLES = [
  { role: null, label: 'No' },
  { role: 'primary', label: 'Principale' },
  { role: 'secondary', label: 'Secondario' },
] as const;

interface RoleSwitchProps {
  name: string;
  role: DepartmentRole | null;
  onChange(role: DepartmentRole | null): void;
}

const RoleSwitch = ({ name, role: current, onChange }: RoleSwitchProps) => (
  <View style={styles.roles}>
    {ROLES.map(({ role, label }) => {
      const selected = role === current;
      return (
        <PosPressable
          key={label}
          accessibilityRole="button"
          accessibilityLabel={`${name}: ${label}`}
          accessibilityState={{ selected }}
          onPress={() => onChange(role)}
          style={[styles.role, selected && CHOSEN[role ?? 'none']]}
        >
          <PosText variant="caption" weight="medium" style={selected && CHOSEN_INK[role ?? 'none']}>
            {label}
          </PosText>
        </PosPressable>
      );
    })}
  </View>
);

function Preview({ productName, departments, roles, sheets, companionNames }: ComandaDialogBodyProps) {
  const wide = useIsWide();
  const looksOn = departments.filter(({ id }) => roles[id] === 'secondary');
  return (
    <>
      <PosText variant="caption" tone="muted">
        {`Così esce, se ordini ${joinNames([productName, ...companionNames], 'e')}`}
      </PosText>
      {sheets.length === 0 && <PosText>Su questa cassa nessuna stampante riceve questi reparti.</PosText>}
      <Row wrap>
        {sheets.map((sheet) => (
          <View key={sheet.departmentId} style={[styles.sheet, { flexBasis: wide ? '45%' : '100%' }]}>
            <Sheet {...sheet} />
          </View>
        ))}
        {wide && sheets.length % 2 === 1 && <View style={styles.noSheet} />}
      </Row>
      {looksOn.map(({ id, name }) => (
        <PosText key={id} variant="caption" tone="muted">
          {`Senza un piatto di ${name}, ${productName} non esce in ${name}.`}
        </PosText>
      ))}
    </>
  );
}

const Sheet = ({ departmentName, printerNames, lines }: ComandaSheet) => (
  <>
    <PosText variant="caption" tone="muted">
      {printerNames.join(' · ') || 'Stampante non trovata'}
    </PosText>
    <PosText weight="bold">{`${departmentName.toUpperCase()} · Tavolo 5`}</PosText>
    {lines.map(({ name, quantity, main }, index) =>
      main ? (
        <PosText key={index} variant="title" weight="bold">
          {`${quantity} ${name.toUpperCase()}`}
        </PosText>
      ) : (
        <PosText key={index}>{`${quantity} ${name.toLowerCase()}`}</PosText>
      ),
    )}
  </>
);

const CHOSEN = StyleSheet.create({
  none: { backgroundColor: colors.surfaceSoft },
  primary: { backgroundColor: colors.ink },
  secondary: { backgroundColor: colors.primaryWash },
});
const CHOSEN_INK = StyleSheet.create({
  none: { color: colors.text },
  primary: { color: colors.onAccent },
  secondary: { color: colors.primaryDeep },
});

const styles = StyleSheet.create({
  beside: { flexDirection: 'row' },
  half: { flex: 1 },
  department: {
    gap: spacing.sm,
    padding: spacing.sm,
    borderWidth: stroke.thin,
    borderColor: colors.border,
    borderRadius: shape.tile,
  },
  roles: {
    flexDirection: 'row',
    borderWidth: stroke.thin,
    borderColor: colors.border,
    borderRadius: shape.tile,
    overflow: 'hidden',
  },
  role: { flex: 1, minHeight: MIN_TARGET_DP, alignItems: 'center', justifyContent: 'center' },
  sheet: {
    flexGrow: 1,
    padding: spacing.sm,
    borderWidth: stroke.thin,
    borderColor: colors.border,
    backgroundColor: colors.canvas,
  },
  noSheet: { flexGrow: 1, flexBasis: '45%' },
});
