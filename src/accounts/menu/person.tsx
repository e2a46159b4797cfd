import { StyleSheet, View } from 'react-native';
import { PosText } from '../../ui/kit/text/pos-text';
import { fontSize, line } from '../../ui/kit/theme';
import { InitialsAvatar } from './initials-avatar';

interface PersonProps {
  name: string;
  /** What is said of them below their name. */
  meta: string | null;
  avatarSize: number;
  nameSize?: number;
  /** Whether it lies on the ink of a dark panel. */
  onInk?: boolean;
}

/** Somebody of this till, in a row. */
export function Person({ name, meta, avatarSize, nameSize = fontSize.body, onInk }: PersonProps) {
  return (
    <>
      <InitialsAvatar name={name} size={avatarSize} onInk={onInk} />
      <View style={styles.texts}>
        <PosText
          tone={onInk ? 'onAccent' : 'default'}
          weight="medium"
          numberOfLines={1}
          style={{ fontSize: nameSize, lineHeight: line(nameSize) }}
        >
          {name}
        </PosText>
        {meta !== null && (
          <PosText variant="caption" tone={onInk ? 'onInkMuted' : 'muted'} numberOfLines={2}>
            {meta}
          </PosText>
        )}
      </View>
    </>
  );
}

const styles = StyleSheet.create({ texts: { flex: 1 } });
