import { memo } from 'react';
import { StyleSheet, View, type ViewStyle } from 'react-native';
import { FLOOR_DEFAULT_SHAPE_SIZE } from '../../../domain/floor/canvas-geometry';
import { joined } from '../../../domain/joined';
import { smallerLabelSize, smallerNameSize } from '../../../menu/tiles/name-size';
import { PosPressable } from '../../../ui/kit/controls/pos-pressable';
import { Row } from '../../../ui/kit/layout/row';
import { LARGE_TARGET_DP, MIN_TARGET_DP } from '../../../ui/kit/sizes';
import { PosIcon } from '../../../ui/kit/text/pos-icon';
import { PosText } from '../../../ui/kit/text/pos-text';
import { colors, fontSize, line, radius, shape as corners, spacing, stroke } from '../../../ui/kit/theme';
import type { PlanShape } from './floor-plan';
import { TONE_LOOKS } from './tone-looks';

export interface TableOnPlanProps extends Omit<PlanShape, 'x' | 'y' | 'width' | 'height'> {
  left: number;
  top: number;
  width: number;
  height: number;
  /** The part that no other table covers, where it is read and tapped. */
  clearLeft: number;
  clearTop: number;
  clearWidth: number;
  clearHeight: number;
  /** It stands between two that were joined. */
  isOnTop: boolean;
  /** How much larger than usual the texts are. */
  textScale: number;
  /** Keeps taps off a table that has just come there by itself. */
  shield: ViewStyle | undefined;
  onPress: (id: string) => void;
  onLongPress?: (id: string) => void;
}

/** Every property is a plain value, so that an order that changes draws its own table again and no other. */
export const TableOnPlan = memo(function TableOnPlan({
  textScale,
  shield,
  onPress,
  onLongPress,
  ...table
}: TableOnPlanProps) {
  const { id, label, hint, left, top, width, height, rotation, round, tone, covers, due, booking, parts } = table;
  const { clearLeft, clearTop, clearWidth, clearHeight, isOnTop } = table;
  const { box, ink, icon, caption } = TONE_LOOKS[tone];
  const lineWidth = (clearWidth - 4 * stroke.thick) / textScale;
  const name = nameLook(label, lineWidth, clearWidth, clearHeight);
  const room = (clearHeight - 2 * stroke.thick) / textScale - name.numberOfLines * line(fontSize[name.variant]);
  const lines = clearWidth < MIN_TARGET_DP ? 0 : Math.floor(room / line(fontSize.caption));
  const details = [
    covers && (
      <Row key="covers" center gap="xs">
        <PosIcon name="users" size="caption" tone={icon} />
        <PosText variant="caption" weight="medium" style={ink}>
          {covers}
        </PosText>
      </Row>
    ),
    due && (
      <PosText
        key="due"
        variant="caption"
        weight="medium"
        numberOfLines={1}
        style={[ink, sizeInLine(due, fontSize.caption, lineWidth)]}
      >
        {due}
      </PosText>
    ),
    hint && (
      <PosText key="hint" variant="caption" tone="muted" numberOfLines={1}>
        {hint}
      </PosText>
    ),
    booking && (
      <PosText key="booking" variant="caption" weight="medium" tone="onAccent" style={styles.booking}>
        {booking}
      </PosText>
    ),
  ];
  const isCovered = clearWidth < width || clearHeight < height;
  const presses = { onPress: () => onPress(id), onLongPress: onLongPress && (() => onLongPress(id)) };
  const frame = [
    styles.table,
    box,
    { left, top, width, height, zIndex: Number(isOnTop) },
    round && { borderRadius: width / 2 },
    rotation ? { transform: [{ rotate: `${rotation}deg` }] } : undefined,
    shield,
  ];
  return (
    <>
      {isCovered && <PosPressable accessible={false} {...presses} style={frame} />}
      <PosPressable
        accessibilityRole="button"
        accessibilityLabel={label}
        accessibilityHint={joined(
          ', ',
          caption,
          covers && `coperti ${covers}`,
          due,
          booking && `prenotato alle ${booking}`,
        )}
        {...presses}
        style={
          isCovered
            ? [styles.table, { left: clearLeft, top: clearTop, width: clearWidth, height: clearHeight }, shield]
            : frame
        }
      >
        <PosText
          {...name}
          weight="bold"
          style={[
            styles.name,
            ink,
            name.numberOfLines === 3
              ? wordByWord(label, lineWidth)
              : sizeInLine(label, fontSize[name.variant], LINES_HOLD[name.numberOfLines] * lineWidth),
          ]}
        >
          {label}
        </PosText>
        {/* On a phone a table has no room for everything. */}
        {details.filter(Boolean).slice(0, Math.max(0, lines))}
      </PosPressable>
      {parts !== undefined && (
        <View
          accessibilityLabel={`Diviso in ${parts}`}
          style={[
            styles.parts,
            { left: left + width - PARTS_DP - spacing.xs, top: top - PARTS_DP / 2 },
            PARTS_FILL[tone],
          ]}
        >
          <PosText variant="caption" weight="bold" tone="onAccent">
            {parts}
          </PosText>
        </View>
      )}
    </>
  );
});

/**
 * A table is looked for across the room: its number is as large as it can be beside who sits there. A name that is too long
 * for that gets two lines.
 */
function nameLook(name: string, lineWidth: number, width: number, height: number): NameLook {
  if (width <= FLOOR_DEFAULT_SHAPE_SIZE || height < LARGE_TARGET_DP) {
    // Without its end «Terrazza 12» could be any table of the terrace.
    const isCut = smallerLabelSize(name, fontSize.overline, lineWidth) !== undefined;
    return isCut ? { variant: 'caption', numberOfLines: 3 } : { variant: 'body', numberOfLines: 1 };
  }
  if (name.length <= LARGE_NAME_LENGTH) return { variant: 'display', numberOfLines: 1 };
  const isTooLong = smallerLabelSize(name, fontSize.title, lineWidth) !== undefined;
  return isTooLong ? { variant: 'body', numberOfLines: 2 } : { variant: 'title', numberOfLines: 1 };
}

interface NameLook {
  variant: 'body' | 'caption' | 'display' | 'title';
  numberOfLines: 1 | 2 | 3;
}

/** On a phone a smaller print tells more than half a name, or half an amount. */
function sizeInLine(text: string, usualSize: number, lineWidth: number) {
  const size = smallerLabelSize(text, usualSize, lineWidth);
  return size === undefined ? undefined : { fontSize: Math.max(fontSize.overline, size) };
}

/** A word to a line, on a table that is hardly higher than a finger. */
const wordByWord = (name: string, lineWidth: number) => ({
  fontSize: Math.max(SMALLEST_PRINT, smallerNameSize(name, fontSize.overline, lineWidth) ?? fontSize.overline),
  lineHeight: fontSize.caption,
});

/** How much of a name goes into so many lines: where they break, some room is lost. */
const LINES_HOLD = { 1: 1, 2: 1.7 };

const SMALLEST_PRINT = 9;
const LARGE_NAME_LENGTH = 4;
const PARTS_DP = 22;

const styles = StyleSheet.create({
  table: {
    position: 'absolute',
    alignItems: 'center',
    justifyContent: 'center',
    overflow: 'hidden',
    borderRadius: corners.card,
  },
  name: { paddingHorizontal: stroke.thick, textAlign: 'center' },
  booking: {
    paddingHorizontal: spacing.sm,
    borderRadius: radius.full,
    overflow: 'hidden',
    backgroundColor: colors.ink,
  },
  parts: {
    position: 'absolute',
    height: PARTS_DP,
    minWidth: PARTS_DP,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: radius.full,
    pointerEvents: 'none',
  },
  free: { backgroundColor: colors.muted },
  busy: { backgroundColor: colors.primary },
});

const PARTS_FILL = { free: styles.free, active: styles.busy, paying: styles.busy };
