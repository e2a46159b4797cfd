import { memo, type ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { PosPressable } from '../../kit/controls/pos-pressable';
import { Row } from '../../kit/layout/row';
import { useIsPhone } from '../../kit/screen-class';
import { LIST_LEAD_DP } from '../../kit/sizes';
import { PosIcon } from '../../kit/text/pos-icon';
import { PosText } from '../../kit/text/pos-text';
import { colors, fontSize, line, radius, shape, spacing, stroke } from '../../kit/theme';
import { useListRowHeight } from './list-row-height';
import { Pill, PILL_FILL, PILL_TEXT, type Tone } from '../pill';

export interface Badge {
  /** No two of a row may say the same. */
  label: string;
  tone: Tone;
}

export interface ListRowProps {
  /** Initials, a number or another very short text, in a coloured shape. */
  lead: string;
  leadShape?: 'tile' | 'circle';
  leadTone?: Tone;
  title: string;
  badges?: readonly Badge[];
  sub?: string | null;
  subTone?: 'danger' | 'muted';
  sub2?: string | null;
  right?: string | null;
  /** Only shown under `right`. */
  right2?: string | null;
  struck?: boolean;
  onPress?: () => void;
  onLongPress?: () => void;
  accessibilityLabel?: string;
  /** A control of its own beside the row. */
  trailing?: ReactNode;
}

export const ListRow = memo(function ListRow({
  lead,
  leadShape = 'tile',
  leadTone = 'neutral',
  title,
  badges,
  sub,
  subTone,
  sub2,
  right,
  right2,
  struck = false,
  onPress,
  onLongPress,
  accessibilityLabel = title,
  trailing,
}: ListRowProps) {
  const isPhone = useIsPhone();
  const minHeight = useListRowHeight();
  const pills = badges?.map(({ label, tone }) => (
    <Pill key={label} label={label} tone={tone} style={isPhone && styles.phoneBadge} />
  ));
  const hasBadgeLine = isPhone && Boolean(badges?.length);
  return (
    <View style={[styles.row, { minHeight }]}>
      <PosPressable
        accessibilityRole={onPress && 'button'}
        accessibilityLabel={accessibilityLabel}
        onPress={onPress}
        onLongPress={onLongPress}
        pressedVeil={Boolean(onPress ?? onLongPress)}
        style={[styles.press, isPhone && styles.phonePress]}
      >
        <View style={[styles.lead, leadShape === 'circle' && styles.circle, { backgroundColor: PILL_FILL[leadTone] }]}>
          <PosText
            weight="medium"
            numberOfLines={1}
            style={[lead.length > 3 ? styles.longLead : styles.shortLead, { color: PILL_TEXT[leadTone] }]}
          >
            {lead}
          </PosText>
        </View>
        <View style={styles.texts}>
          <View style={styles.titleLine}>
            <PosText weight="medium" numberOfLines={1} style={styles.title}>
              {title}
            </PosText>
            {!isPhone && pills}
          </View>
          {hasBadgeLine && <Row gap="xs">{pills}</Row>}
          <SmallTexts {...{ sub, subTone, sub2 }} inOneLine={hasBadgeLine} />
        </View>
        {right ? (
          <View style={styles.right}>
            <PosText
              weight="medium"
              tone={struck ? 'muted' : 'default'}
              style={[styles.figures, struck && styles.struck]}
            >
              {right}
            </PosText>
            {right2 ? (
              <PosText tone="muted" style={[styles.figures, styles.right2]}>
                {right2}
              </PosText>
            ) : null}
          </View>
        ) : null}
        {onPress && <PosIcon name="chevron-right" tone="muted" size="title" />}
      </PosPressable>
      {trailing && <View style={styles.trailing}>{trailing}</View>}
    </View>
  );
});

interface SmallTextsProps extends Pick<ListRowProps, 'sub' | 'subTone' | 'sub2'> {
  inOneLine: boolean;
}

/** All rows are equally high: where badges take a line, these two share one. */
function SmallTexts({ sub, subTone, sub2, inOneLine }: SmallTextsProps) {
  const tone = subTone === 'danger' ? 'danger' : 'muted';
  if (inOneLine && sub && sub2) {
    return (
      <PosText variant="caption" tone="muted" numberOfLines={1}>
        <PosText variant="caption" tone={tone}>
          {sub}
        </PosText>
        {` · ${sub2}`}
      </PosText>
    );
  }
  return (
    <>
      {sub ? (
        <PosText variant="caption" tone={tone} numberOfLines={1}>
          {sub}
        </PosText>
      ) : null}
      {sub2 ? (
        <PosText variant="caption" tone="muted" numberOfLines={1}>
          {sub2}
        </PosText>
      ) : null}
    </>
  );
}

const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    borderBottomWidth: stroke.thin,
    borderBottomColor: colors.hairlineSoft,
    backgroundColor: colors.surface,
  },
  press: {
    flex: 1,
    alignSelf: 'stretch',
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.md,
    paddingHorizontal: spacing.md,
    paddingVertical: spacing.xs,
  },
  phonePress: { gap: spacing.sm },
  lead: {
    width: LIST_LEAD_DP,
    height: LIST_LEAD_DP,
    flexShrink: 0,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: shape.tile,
  },
  circle: { borderRadius: radius.full },
  shortLead: { fontSize: fontSize.label, lineHeight: line(fontSize.label) },
  longLead: { fontSize: fontSize.small, lineHeight: line(fontSize.small) },
  texts: { flex: 1 },
  titleLine: { flexDirection: 'row', alignItems: 'center', gap: spacing.sm, overflow: 'hidden' },
  title: { flexShrink: 1 },
  phoneBadge: { flexShrink: 1 },
  trailing: { paddingRight: spacing.md },
  right: { flexShrink: 0, alignItems: 'flex-end' },
  figures: { fontVariant: ['tabular-nums'] },
  struck: { textDecorationLine: 'line-through' },
  right2: { fontSize: fontSize.badge, lineHeight: line(fontSize.badge) },
});
