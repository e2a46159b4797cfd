import { StyleSheet, View, type ViewStyle } from 'react-native';
import { workTitle } from '../../../domain/works/labels/work-labels';
import { PosPressable } from '../../../ui/kit/controls/pos-pressable';
import { PosIcon } from '../../../ui/kit/text/pos-icon';
import { PosText } from '../../../ui/kit/text/pos-text';
import { colors, shape, spacing } from '../../../ui/kit/theme';
import { closeCardText } from '../../data/today/close-card-text';
import { relativeStartText } from '../../data/today/deadline-text';
import type { OverdueWork, OverdueWorks } from '../../data/today/today-view';

interface OverdueRowsProps {
  customerNames: ReadonlyMap<string, string>;
  now: Date;
  timeZone: string;
  onOpenWork: (workId: string) => void;
  /** Keeps taps off the rows that have just moved. */
  shieldOf: (workId: string) => ViewStyle | undefined;
}

/** What has to be closed before anything else. */
export function CloseCard({ overdue, ...rows }: OverdueRowsProps & { overdue: OverdueWorks }) {
  const { works, blocked } = overdue;
  const { title, text, othersCaption } = closeCardText(overdue, rows.timeZone);
  const drawn = (shown: readonly OverdueWork[]) =>
    shown.map(({ work }) => (
      <View key={work.id} style={rows.shieldOf(work.id)}>
        <OverdueRow work={work} {...rows} />
      </View>
    ));
  return (
    <View style={[styles.card, blocked && styles.blocked]}>
      <PosText weight="bold">{title}</PosText>
      {text && <PosText tone="muted">{text}</PosText>}
      {drawn(blocked ? works.filter(({ blocking }) => blocking) : works)}
      {othersCaption && (
        <>
          <PosText variant="caption" tone="muted">
            {othersCaption}
          </PosText>
          {drawn(works.filter(({ blocking }) => !blocking))}
        </>
      )}
    </View>
  );
}

function OverdueRow({ work, customerNames, now, timeZone, onOpenWork }: OverdueRowsProps & Pick<OverdueWork, 'work'>) {
  const title = workTitle(work);
  return (
    <PosPressable
      accessibilityRole="button"
      accessibilityLabel={title}
      onPress={() => onOpenWork(work.id)}
      style={styles.row}
    >
      <View style={styles.texts}>
        <PosText weight="medium" numberOfLines={1}>
          {customerNames.get(work.customerId ?? '') ?? title}
        </PosText>
        <PosText variant="caption" tone="muted" numberOfLines={1}>
          {`${relativeStartText(work.plannedStartAt, now, timeZone)} · ${title}`}
        </PosText>
      </View>
      <PosIcon name="chevron-right" tone="muted" size="title" />
    </PosPressable>
  );
}

const styles = StyleSheet.create({
  card: { gap: spacing.sm, padding: spacing.md, borderRadius: shape.card, backgroundColor: colors.primaryWash },
  blocked: { backgroundColor: colors.alertWash },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.sm,
    padding: spacing.sm,
    paddingLeft: spacing.md,
    borderRadius: shape.tile,
    backgroundColor: colors.surface,
  },
  texts: { flex: 1 },
});
