import { StyleSheet, View } from 'react-native';
import { PosText } from '../text/pos-text';
import { colors } from '../theme';

/** The mark as screens draw it; where an image is asked for, src/assets/brand-mark.png is the same. */
export function BrandMark({ size }: { size: number }) {
  const letter = size / 2;
  return (
    <View aria-hidden style={[styles.mark, { width: size, height: size, borderRadius: size / 4 }]}>
      <PosText allowFontScaling={false} weight="bold" tone="onAccent" style={{ fontSize: letter, lineHeight: size }}>
        B
      </PosText>
    </View>
  );
}

const styles = StyleSheet.create({
  mark: { alignItems: 'center', justifyContent: 'center', backgroundColor: colors.primary },
});
