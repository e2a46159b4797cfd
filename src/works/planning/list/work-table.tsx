import type { ReactNode } from 'react';
import { StyleSheet, View, type ViewStyle } from 'react-native';
import { PosPressable } from '../../../ui/kit/controls/pos-pressable';
import { PosText } from '../../../ui/kit/text/pos-text';
import { colors, shape, spacing, stroke } from '../../../ui/kit/theme';
import { Pill } from '../../../ui/pages/pill';
import type { WorkRow } from './list-items';
import { WorkRows, type WorkRowsProps } from './work-rows';

const orDash = (text: string | null) =>
  text === null ? <PosText tone="muted">—</PosText> : <PosText numberOfLines={1}>{text}</PosText>;

const COLUMNS: readonly { head: string; width: ViewStyle; cell: (row: WorkRow) => ReactNode }[] = [
  {
    head: 'NUMERO',
    width: { width: 72 },
    cell: ({ number }) => (
      <PosText weight="bold" tone="muted" numberOfLines={1}>
        {number}
      </PosText>
    ),
  },
  { head: 'CLIENTE', width: { width: 200 }, cell: ({ customer }) => orDash(customer) },
  {
    head: 'INTERVENTO',
    width: { flex: 1 },
    cell: ({ title, address }) => (
      <>
        <PosText weight="bold" numberOfLines={1}>
          {title}
        </PosText>
        {address && (
          <PosText variant="caption" tone="muted" numberOfLines={1}>
            {address}
          </PosText>
        )}
      </>
    ),
  },
  { head: 'TECNICI', width: { width: 210 }, cell: ({ staff }) => orDash(staff) },
  { head: 'QUANDO', width: { width: 140 }, cell: ({ when }) => <PosText numberOfLines={1}>{when}</PosText> },
  {
    head: 'STATO',
    width: { width: 130, alignItems: 'flex-start' },
    cell: ({ statusLabel, statusTone }) => <Pill label={statusLabel} tone={statusTone} />,
  },
  { head: 'ORE', width: { width: 84 }, cell: ({ hours }) => <PosText tone="muted">{hours}</PosText> },
];

export function WorkTable(props: WorkRowsProps) {
  return (
    <View style={styles.card}>
      <View style={[styles.row, styles.heads]}>
        {COLUMNS.map(({ head, width }) => (
          <View key={head} style={width}>
            <PosText variant="caption" weight="bold" tone="muted" style={styles.head}>
              {head}
            </PosText>
          </View>
        ))}
      </View>
      <WorkRows
        {...props}
        drawRow={(row) => (
          <PosPressable
            accessibilityRole="button"
            accessibilityLabel={`${row.number} ${row.title}, ${row.when}`}
            onPress={() => props.onOpenWork(row.key)}
            style={[styles.row, styles.work]}
          >
            {COLUMNS.map(({ head, width, cell }) => (
              <View key={head} style={width}>
                {cell(row)}
              </View>
            ))}
          </PosPressable>
        )}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  card: {
    flex: 1,
    margin: spacing.md,
    borderWidth: stroke.thin,
    borderColor: colors.border,
    borderRadius: shape.card,
    overflow: 'hidden',
  },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.sm,
    paddingHorizontal: spacing.md,
    borderBottomWidth: stroke.thin,
    borderBottomColor: colors.hairlineSoft,
  },
  heads: { paddingVertical: spacing.sm },
  head: { letterSpacing: 0.5 },
  work: { flex: 1, backgroundColor: colors.surface },
});
