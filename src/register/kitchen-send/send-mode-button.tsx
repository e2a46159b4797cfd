import { StyleSheet, View } from 'react-native';
import { posButtonLook } from '../../ui/kit/controls/button-look';
import { PosPressable } from '../../ui/kit/controls/pos-pressable';
import { LARGE_TARGET_DP, SEND_MODE_COLUMN_DP } from '../../ui/kit/sizes';
import type { IconName } from '../../ui/kit/text/icon-glyphs';
import { PosIcon } from '../../ui/kit/text/pos-icon';
import { PosText } from '../../ui/kit/text/pos-text';
import { shape, spacing } from '../../ui/kit/theme';
import type { SendModeSpec } from '../courses/send-texts';

export interface SendButtonProps {
  spec: SendModeSpec;
  icon: IconName;
  size: 'row' | 'column';
  onPress(): void;
}

/** One way to send, with what it does. */
export function SendButton({ spec, icon, size, onPress }: SendButtonProps) {
  const { variant, color, off, title, line } = spec;
  const { box, ink } = posButtonLook(variant, color, off);
  const isRow = size === 'row';
  return (
    <PosPressable
      accessibilityRole="button"
      accessibilityLabel={title}
      accessibilityHint={off ? line : undefined}
      accessibilityState={{ disabled: off }}
      onPress={off ? undefined : onPress}
      style={[styles.button, isRow ? styles.row : styles.column, box]}
    >
      <PosIcon name={icon} size={isRow ? 'title' : 'display'} tone={ink.icon} />
      <View style={isRow ? styles.rowTexts : styles.columnTexts}>
        <PosText weight="bold" tone={ink.text} numberOfLines={1}>
          {title}
        </PosText>
        <PosText
          variant="caption"
          tone={ink.text === 'onAccent' ? 'onAccent' : 'muted'}
          numberOfLines={2}
          style={!isRow && styles.centred}
        >
          {line}
        </PosText>
      </View>
    </PosPressable>
  );
}

const styles = StyleSheet.create({
  button: { alignItems: 'center', gap: spacing.sm, borderRadius: shape.tile, overflow: 'hidden' },
  row: { flexDirection: 'row', minHeight: LARGE_TARGET_DP, paddingHorizontal: spacing.md, gap: spacing.md },
  column: { flex: 1, justifyContent: 'center', minHeight: SEND_MODE_COLUMN_DP, padding: spacing.sm },
  rowTexts: { flex: 1 },
  columnTexts: { alignItems: 'center', maxWidth: '100%' },
  centred: { textAlign: 'center' },
});
