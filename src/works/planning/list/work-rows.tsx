import type { ReactElement } from 'react';
import { StyleSheet, View } from 'react-native';
import { workErrorText } from '../../../sync/refusals/work-error-text';
import { PosText } from '../../../ui/kit/text/pos-text';
import { colors, spacing } from '../../../ui/kit/theme';
import { RowList } from '../../../ui/pages/list/row-list';
import { StateBlock } from '../../../ui/pages/state-block';
import { LoadingState } from '../../../ui/remote/read-states';
import type { RemoteQueryState } from '../../../ui/remote/use-remote-query';
import { CREATE_CLEARANCE_DP } from '../home/create-button';
import type { WorkHeader, WorkListItem, WorkRow } from './list-items';
import type { RowHeights } from './row-heights';

export interface WorkRowsProps extends RowHeights {
  read: RemoteQueryState<unknown>;
  onRetry: () => void;
  items: readonly WorkListItem[];
  footNote: string | null;
  onOpenWork: (workId: string) => void;
}

interface DrawnRowsProps extends WorkRowsProps {
  drawRow: (row: WorkRow) => ReactElement;
}

/** The rows, or what stands in their place. */
export function WorkRows({ read, onRetry, items, footNote, heightOf, drawRow, onOpenWork }: DrawnRowsProps) {
  if (read.status === 'loading') return <LoadingState />;
  if (read.status === 'error') {
    return (
      <StateBlock
        icon="cloud-off"
        tone="danger"
        title="Non riesco a leggere gli interventi"
        text={workErrorText(read.error)}
        onRetry={onRetry}
      />
    );
  }
  if (items.length === 0) return <StateBlock icon="wrench" title="Nessun intervento." text={footNote} />;
  return (
    <RowList
      data={items}
      keyExtractor={({ key }) => key}
      heightOf={heightOf}
      extraData={onOpenWork}
      renderRow={(item) => (
        <View style={{ height: heightOf(item) }}>
          {item.type === 'header' ? <DayHeader {...item} /> : drawRow(item)}
        </View>
      )}
      foot={
        <View style={styles.foot}>
          {footNote && (
            <PosText variant="caption" tone="muted">
              {footNote}
            </PosText>
          )}
        </View>
      }
    />
  );
}

function DayHeader({ lead, text }: WorkHeader) {
  return (
    <View style={styles.header}>
      {lead && (
        <PosText variant="caption" weight="bold" style={styles.lead}>
          {lead}
        </PosText>
      )}
      {text && (
        <PosText variant="caption" weight="medium" tone="muted">
          {text}
        </PosText>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  header: {
    flex: 1,
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.sm,
    paddingHorizontal: spacing.md,
    backgroundColor: colors.surfaceSoft,
  },
  lead: { letterSpacing: 0.5 },
  foot: { minHeight: CREATE_CLEARANCE_DP, padding: spacing.md },
});
