import { StyleSheet, View } from 'react-native';
import { PosText } from '../../ui/kit/text/pos-text';
import { colors, radius } from '../../ui/kit/theme';
import { initialsOf } from '../../ui/pages/initials-of';

export interface InitialsAvatarProps {
  name: string;
  size: number;
  /** Whether it lies on the ink of a dark panel. */
  onInk?: boolean;
}

/** A person as a round of ink. The name stands beside it, so it says nothing to assistive technology. */
export function InitialsAvatar({ name, size, onInk = false }: InitialsAvatarProps) {
  return (
    <View aria-hidden style={[styles.round, onInk && styles.onInk, { width: size, height: size }]}>
      <PosText
        allowFontScaling={false}
        tone="onAccent"
        weight="medium"
        style={{ fontSize: Math.round(size * 0.38), lineHeight: size }}
      >
        {initialsOf(name)}
      </PosText>
    </View>
  );
}

const styles = StyleSheet.create({
  round: { alignItems: 'center', justifyContent: 'center', borderRadius: radius.full, backgroundColor: colors.ink },
  onInk: { backgroundColor: colors.inkLine },
});
