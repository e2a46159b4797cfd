import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { summarizeSplitGroup } from '../../../domain/floor/split-groups';
import { planSplitUndo } from '../../../domain/floor/table-actions';
import { PosButton } from '../../../ui/kit/controls/pos-button';
import { PosIconButton } from '../../../ui/kit/controls/pos-icon-button';
import { Tile } from '../../../ui/kit/controls/tile';
import { Row } from '../../../ui/kit/layout/row';
import { Stack } from '../../../ui/kit/layout/stack';
import { PosDialog } from '../../../ui/kit/surfaces/pos-dialog';
import { formatEuro } from '../../../ui/kit/text/euro';
import { PosText } from '../../../ui/kit/text/pos-text';
import { colors, radius, spacing, stroke } from '../../../ui/kit/theme';
import { rejoinReason } from './block-texts';

export interface SplitGroupView {
  parentName: string;
  parts: readonly { id: string; name: string; hasOpenOrder: boolean; billCents: number | null }[];
}

export interface SplitTableDialogProps {
  /** Null while nothing is asked. */
  group: SplitGroupView | null;
  canManage: boolean;
  online: boolean;
  /** The room is being changed. */
  busy: boolean;
  onDismiss: () => void;
  /** These get the id of a part. */
  onOpenBill: (tableId: string) => void;
  onCancelOrder: (tableId: string) => void;
  onUndo: (tableId: string) => void;
}

const openText = (count: number) => ['nessun conto aperto', '1 conto aperto'][count] ?? `${count} conti aperti`;

/** The parts of a split table, and what can be done with them. */
export function SplitTableDialog({ group, canManage, online, busy, onDismiss, ...actions }: SplitTableDialogProps) {
  const { parentName = '', parts = [] } = group ?? {};
  const reason = rejoinReason(planSplitUndo(parts, { online }), busy);
  return (
    <PosDialog
      visible={group !== null}
      title={parentName}
      text={`diviso in ${parts.length} · ${openText(summarizeSplitGroup(parts).openCount)}`}
      page={parts.map(({ id, hasOpenOrder }) => `${id} ${hasOpenOrder}`).join()}
      onDismiss={onDismiss}
      cancel={<PosButton label="Chiudi" variant="outlined" color="neutral" onPress={onDismiss} />}
      actions={
        canManage && (
          <PosButton
            label={`Riunisci ${parentName}`}
            variant="outlined"
            color="neutral"
            disabledReason={reason}
            onPress={() => parts[0] && actions.onUndo(parts[0].id)}
          />
        )
      }
    >
      {group && <Parts parts={parts} canManage={canManage} {...actions} />}
      {canManage && reason !== null && (
        <PosText variant="caption" tone="muted" style={styles.reason}>
          {reason}
        </PosText>
      )}
    </PosDialog>
  );
}

type PartsProps = Pick<SplitTableDialogProps, 'canManage' | 'onOpenBill' | 'onCancelOrder'> &
  Pick<SplitGroupView, 'parts'>;

function Parts({ parts, canManage, onOpenBill, onCancelOrder }: PartsProps) {
  const [menuOf, setMenuOf] = useState<string | null>(null);
  return (
    <Stack>
      {parts.map(({ id, name, hasOpenOrder, billCents }) => (
        <Stack key={id}>
          <Row center gap="xs">
            <Tile
              accessibilityLabel={name}
              tone={hasOpenOrder ? 'primary' : 'neutral'}
              onPress={() => onOpenBill(id)}
              style={styles.part}
            >
              <View style={[styles.badge, hasOpenOrder && styles.busy]}>
                <PosText weight="bold" tone={hasOpenOrder ? 'onAccent' : 'default'}>
                  {name}
                </PosText>
              </View>
              <PosText style={styles.state}>{hasOpenOrder ? 'Ordine' : 'Libero'}</PosText>
              {hasOpenOrder && billCents !== null && <PosText weight="medium">{formatEuro(billCents)}</PosText>}
            </Tile>
            {canManage && hasOpenOrder && (
              <PosIconButton
                icon="ellipsis-vertical"
                label={`Azioni di ${name}`}
                onPress={() => setMenuOf((open) => (open === id ? null : id))}
              />
            )}
          </Row>
          {canManage && hasOpenOrder && menuOf === id && (
            <Tile tone="danger" onPress={() => onCancelOrder(id)}>
              <PosText weight="medium" tone="danger">
                Annulla ordine
              </PosText>
            </Tile>
          )}
        </Stack>
      ))}
    </Stack>
  );
}

const styles = StyleSheet.create({
  part: { flex: 1, flexDirection: 'row', gap: spacing.md, paddingHorizontal: spacing.md },
  badge: {
    paddingHorizontal: spacing.sm,
    borderWidth: stroke.thin,
    borderColor: colors.border,
    borderRadius: radius.sm,
  },
  busy: { borderColor: colors.primary, backgroundColor: colors.primary },
  state: { flex: 1 },
  reason: { marginTop: spacing.sm },
});
