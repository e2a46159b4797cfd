import { StyleSheet, View } from 'react-native';
import { PosIconButton } from '../../ui/kit/controls/pos-icon-button';
import { MENU_MARK_DP } from '../../ui/kit/sizes';
import { BrandMark } from '../../ui/kit/surfaces/brand-mark';
import { PosText } from '../../ui/kit/text/pos-text';
import { spacing } from '../../ui/kit/theme';
import { closeMenu } from '../../ui/navigation/side-drawer';

export function MenuHeader({ title, caption }: { title: string; caption?: string }) {
  return (
    <View style={styles.header}>
      <BrandMark size={MENU_MARK_DP} />
      <View style={styles.texts}>
        <PosText weight="bold" numberOfLines={1}>
          {title}
        </PosText>
        {caption ? (
          <PosText variant="caption" tone="muted" numberOfLines={2}>
            {caption}
          </PosText>
        ) : null}
      </View>
      <PosIconButton label="Chiudi il menu" icon="x" onPress={closeMenu} />
    </View>
  );
}

const styles = StyleSheet.create({
  header: { flexDirection: 'row', alignItems: 'center', gap: spacing.sm, padding: spacing.sm, paddingLeft: spacing.md },
  texts: { flex: 1 },
});
