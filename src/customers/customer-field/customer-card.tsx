import { useEffect, useRef } from 'react';
import { StyleSheet, View, type ViewInstance } from 'react-native';
import { customerLabel } from '../../store/customers/customer-label';
import type { CustomerRecord } from '../../store/customers/records';
import { hasPermission } from '../../store/permissions/active-permissions';
import { PosButton } from '../../ui/kit/controls/pos-button';
import { PosIconButton } from '../../ui/kit/controls/pos-icon-button';
import { AVATAR_DP } from '../../ui/kit/sizes';
import { PosText } from '../../ui/kit/text/pos-text';
import { colors, radius, shape, spacing, stroke } from '../../ui/kit/theme';
import { useTill } from '../../ui/navigation/till';
import { initialsOf } from '../../ui/pages/initials-of';
import { useStored } from '../../ui/use-stored';
import type { CustomerFieldProps } from './customer-field-props';
import { customerDetails } from './customer-texts';
import { focusFirst } from '../../ui/kit/surfaces/focus-first';

export interface CustomerCardProps extends CustomerFieldProps {
  customer: CustomerRecord;
  autoFocus: boolean;
  onEdit(customer: CustomerRecord): void;
  onReplace(): void;
}

/** The chosen customer. */
export function CustomerCard({
  customer,
  autoFocus,
  pickedDetails = customerDetails(customer),
  onEdit,
  onPick,
  onReplace,
}: CustomerCardProps) {
  const change = useRef<ViewInstance>(null);
  useEffect(() => {
    if (autoFocus) focusFirst(change.current);
  }, [autoFocus]);
  const label = customerLabel(customer, '');
  const { locationId } = useTill();
  const canEdit = useStored((db) => hasPermission(db, locationId, 'customer.write'), [locationId]);
  return (
    <View style={styles.card}>
      <View style={styles.identity}>
        <View style={styles.initials}>
          <PosText variant="caption" weight="bold" tone="primary">
            {initialsOf(label)}
          </PosText>
        </View>
        <View style={styles.texts}>
          <PosText weight="medium" numberOfLines={1}>
            {label || 'Cliente'}
          </PosText>
          <PosText variant="caption" tone="muted" numberOfLines={2}>
            {pickedDetails}
          </PosText>
        </View>
      </View>
      <View style={styles.actions}>
        {canEdit && <PosIconButton icon="pen-line" label="Modifica cliente" onPress={() => onEdit(customer)} />}
        <PosIconButton icon="x" label="Togli il cliente" onPress={() => onPick(null)} />
        <View ref={change}>
          <PosButton label="Cambia" variant="text" onPress={onReplace} />
        </View>
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  card: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    justifyContent: 'flex-end',
    gap: spacing.sm,
    padding: spacing.sm,
    borderWidth: stroke.thin,
    borderColor: colors.border,
    borderRadius: shape.card,
  },
  // Where the texts would have less than this, the actions go below.
  identity: { flexDirection: 'row', alignItems: 'center', gap: spacing.sm, flexGrow: 1, flexShrink: 1, flexBasis: 240 },
  initials: {
    width: AVATAR_DP,
    height: AVATAR_DP,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: radius.full,
    backgroundColor: colors.primaryWash,
  },
  texts: { flex: 1 },
  actions: { flexDirection: 'row', alignItems: 'center' },
});
