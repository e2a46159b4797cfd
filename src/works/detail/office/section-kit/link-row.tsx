import { StyleSheet, View } from 'react-native';
import { PosPressable } from '../../../../ui/kit/controls/pos-pressable';
import { MIN_TARGET_DP } from '../../../../ui/kit/sizes';
import type { IconName } from '../../../../ui/kit/text/icon-glyphs';
import { PosIcon } from '../../../../ui/kit/text/pos-icon';
import { PosText } from '../../../../ui/kit/text/pos-text';
import { spacing } from '../../../../ui/kit/theme';

interface LinkRowProps {
  icon: IconName;
  text: string;
  caption?: string | null;
  /** Without it the row only says something. */
  onPress?: () => void;
}

/** A telephone number, an address of mail and the like. */
export function LinkRow({ icon, text, caption, onPress }: LinkRowProps) {
  const content = (
    <>
      <PosIcon name={icon} tone={onPress ? 'primary' : 'muted'} size="title" />
      <View style={styles.texts}>
        <PosText weight="medium" tone={onPress ? 'primary' : 'default'}>
          {text}
        </PosText>
        {caption && (
          <PosText variant="caption" tone="muted">
            {caption}
          </PosText>
        )}
      </View>
    </>
  );
  if (!onPress) return <View style={styles.row}>{content}</View>;
  const name = caption ? `${text}, ${caption}` : text;
  return (
    <PosPressable accessibilityRole="link" accessibilityLabel={name} onPress={onPress} style={styles.row}>
      {content}
    </PosPressable>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: spacing.sm, minHeight: MIN_TARGET_DP },
  texts: { flex: 1 },
});
