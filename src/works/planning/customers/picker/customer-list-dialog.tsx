import type { ReactNode } from 'react';
import { FlatList, StyleSheet, View, type ViewStyle } from 'react-native';
import { PosButton } from '../../../../ui/kit/controls/pos-button';
import { PosPressable } from '../../../../ui/kit/controls/pos-pressable';
import { PosTextInput } from '../../../../ui/kit/controls/pos-text-input';
import { Row } from '../../../../ui/kit/layout/row';
import { MIN_TARGET_DP } from '../../../../ui/kit/sizes';
import { PosDialog } from '../../../../ui/kit/surfaces/pos-dialog';
import { PosIcon } from '../../../../ui/kit/text/pos-icon';
import { PosText } from '../../../../ui/kit/text/pos-text';
import { colors, spacing, stroke } from '../../../../ui/kit/theme';
import { Pill } from '../../../../ui/pages/pill';

interface CustomerListDialogProps {
  search: string;
  onSearch: (text: string) => void;
  onClose: () => void;
  /** Stands above the search. */
  notice?: string | null;
  actions?: ReactNode;
  children: ReactNode;
}

export function CustomerListDialog({ search, onSearch, onClose, notice, actions, children }: CustomerListDialogProps) {
  return (
    <PosDialog
      visible
      title="Scegli il cliente"
      scrollable={false}
      onDismiss={onClose}
      actions={actions}
      cancel={<PosButton label="Annulla" variant="outlined" color="neutral" onPress={onClose} />}
    >
      <View style={styles.body}>
        {notice != null && <PosText tone="muted">{notice}</PosText>}
        <Row center>
          <PosIcon name="search" tone="muted" size="title" />
          <PosTextInput
            accessibilityLabel="Cerca un cliente"
            placeholder="Cerca per nome o città"
            autoCapitalize="none"
            autoCorrect={false}
            returnKeyType="search"
            value={search}
            onChangeText={onSearch}
            style={styles.input}
          />
        </Row>
        <View style={styles.found}>{children}</View>
      </View>
    </PosDialog>
  );
}

interface ListedCustomer {
  id: string;
  displayName: string;
  lite?: boolean;
}

interface CustomerRowsProps<Customer> {
  customers: readonly Customer[];
  /** The line under the name. */
  lineOf: (customer: Customer) => string | null;
  emptyText: string;
  /** Keeps taps off the rows that an answer has just brought under a finger. */
  shieldOf: (id: string) => ViewStyle | undefined;
  onPick: (customer: Customer) => void;
}

export function CustomerRows<Customer extends ListedCustomer>(list: CustomerRowsProps<Customer>) {
  const { customers, lineOf, emptyText, shieldOf, onPick } = list;
  return (
    <FlatList
      data={customers}
      keyExtractor={({ id }) => id}
      keyboardShouldPersistTaps="handled"
      initialNumToRender={8}
      windowSize={3}
      ListEmptyComponent={<PosText tone="muted">{emptyText}</PosText>}
      renderItem={({ item, index }) => {
        const line = lineOf(item);
        return (
          <PosPressable
            accessibilityRole="button"
            accessibilityLabel={item.displayName}
            onPress={() => onPick(item)}
            style={[styles.row, index > 0 && styles.next, shieldOf(item.id)]}
          >
            <View style={styles.texts}>
              <PosText weight="medium" numberOfLines={1}>
                {item.displayName}
              </PosText>
              {line !== null && (
                <PosText variant="caption" tone="muted" numberOfLines={1}>
                  {line}
                </PosText>
              )}
            </View>
            {item.lite && <Pill label="Senza dati fiscali" />}
          </PosPressable>
        );
      }}
    />
  );
}

/** As high with one customer as with thirty: the field must not move away from whoever types in it. */
const FOUND_DP = 400;

const styles = StyleSheet.create({
  body: { flexShrink: 1, gap: spacing.md },
  input: { flex: 1 },
  found: { flexGrow: 0, flexShrink: 1, flexBasis: FOUND_DP },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.sm,
    minHeight: MIN_TARGET_DP,
    paddingVertical: spacing.sm,
  },
  next: { borderTopWidth: stroke.thin, borderTopColor: colors.hairline },
  texts: { flex: 1 },
});
