import { StyleSheet, View } from 'react-native';
import { PosPressable } from '../../ui/kit/controls/pos-pressable';
import { MIN_TARGET_DP } from '../../ui/kit/sizes';
import { PosText } from '../../ui/kit/text/pos-text';
import { colors, radius, shape, spacing } from '../../ui/kit/theme';

export type RegisterTab = 'menu' | 'keypad';

const TABS: readonly { value: RegisterTab; label: string }[] = [
  { value: 'menu', label: 'Categorie' },
  { value: 'keypad', label: 'Tastierino' },
];

export interface RegisterTabsProps {
  value: string;
  onChange(tab: RegisterTab): void;
}

/** What the lower half of a narrow register shows. */
export const RegisterTabs = ({ value, onChange }: RegisterTabsProps) => (
  <View accessibilityRole="tablist" style={styles.strip}>
    {TABS.map((tab) => {
      const isShown = tab.value === value;
      return (
        <PosPressable
          key={tab.value}
          accessibilityRole="tab"
          accessibilityState={{ selected: isShown }}
          onPress={isShown ? undefined : () => onChange(tab.value)}
          style={[styles.tab, isShown && styles.shown]}
        >
          <PosText weight="medium" tone={isShown ? 'default' : 'muted'}>
            {tab.label}
          </PosText>
        </PosPressable>
      );
    })}
  </View>
);

const styles = StyleSheet.create({
  strip: {
    flexDirection: 'row',
    padding: spacing.xs,
    borderRadius: shape.tile,
    backgroundColor: colors.surfaceSoft,
  },
  tab: { flex: 1, minHeight: MIN_TARGET_DP, alignItems: 'center', justifyContent: 'center', borderRadius: radius.sm },
  shown: { backgroundColor: colors.surface },
});
