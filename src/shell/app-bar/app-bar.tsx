import { memo, type ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { SafeAreaView } from 'react-native-safe-area-context';
import { steadyNow } from '../../platform/steady-clock';
import { PosIconButton } from '../../ui/kit/controls/pos-icon-button';
import { PosPressable } from '../../ui/kit/controls/pos-pressable';
import { DOUBLE_TAP_MS } from '../../ui/kit/double-tap-shield';
import { useIsPhone } from '../../ui/kit/screen-class';
import { APP_BAR_BUTTON_DP, APP_BAR_CAPSULE_DP, APP_BAR_MARGIN_DP } from '../../ui/kit/sizes';
import { PosIcon } from '../../ui/kit/text/pos-icon';
import { PosText } from '../../ui/kit/text/pos-text';
import { colors, floatRadius, floatShadow, fontSize, line, spacing, stroke } from '../../ui/kit/theme';
import { goBackFromContainer } from '../../ui/navigation/pos-navigation-ref';
import { openMenu } from '../../ui/navigation/side-drawer';

interface AppBarProps {
  title: string;
  /** The second line. */
  context?: string;
  leading: keyof typeof LEADING;
  /** The controls of the screen in front. */
  actions?: ReactNode;
  /** Makes the heading a button. */
  onHeadingPress?: () => void;
  /** What the till tells about itself, at the right end. */
  status?: ReactNode;
}

let lastBackMs = -Infinity;

const LEADING = {
  menu: {
    label: 'Apri il menu',
    icon: 'menu',
    // It takes the place of the other button: the second tap of a hasty "back" isn't meant for it.
    onPress: () => steadyNow() - lastBackMs > DOUBLE_TAP_MS && openMenu(),
  },
  back: {
    label: 'Indietro',
    icon: 'chevron-left',
    onPress: () => {
      lastBackMs = steadyNow();
      goBackFromContainer();
    },
  },
} as const;

export const AppBar = memo(function AppBar({ leading, actions, status, ...heading }: AppBarProps) {
  const isPhone = useIsPhone();
  return (
    <SafeAreaView edges={['top', 'left', 'right']} style={styles.slot}>
      <View style={[styles.capsule, isPhone && styles.tight]}>
        <PosIconButton {...LEADING[leading]} tone="default" style={styles.button} />
        <Heading {...heading} />
        <View style={[styles.controls, isPhone && styles.tight]}>
          {actions}
          {status}
        </View>
      </View>
    </SafeAreaView>
  );
});

function Heading({ title, context, onHeadingPress }: Pick<AppBarProps, 'title' | 'context' | 'onHeadingPress'>) {
  const size = !useIsPhone() ? TABLET : title.length > PHONE_TITLE_CHARS ? LONG_ON_PHONE : PHONE;
  const lines = (
    <>
      <View style={styles.title}>
        <PosText accessibilityRole="header" weight="bold" numberOfLines={1} style={size.title}>
          {title}
        </PosText>
        {onHeadingPress && <PosIcon name="chevron-down" tone="muted" size="title" />}
      </View>
      {context ? (
        <PosText numberOfLines={1} style={[styles.context, size.context]}>
          {context}
        </PosText>
      ) : null}
    </>
  );
  if (!onHeadingPress) return <View style={[styles.heading, size.heading]}>{lines}</View>;
  return (
    <PosPressable
      accessibilityRole="button"
      accessibilityLabel={title}
      accessibilityHint="apre i dettagli"
      onPress={onHeadingPress}
      hitSlop={HEADING_REACH}
      style={[styles.heading, size.heading]}
    >
      {lines}
    </PosPressable>
  );
}

/** As high as a finger wants it; at its sides stand other buttons. */
const HEADING_REACH = { top: spacing.xs, bottom: spacing.xs };

const sized = (size: number) => ({ fontSize: size, lineHeight: line(size) });

const PHONE = StyleSheet.create({
  heading: { justifyContent: 'center' },
  title: { flexShrink: 1, ...sized(fontSize.compactTitle) },
  context: sized(fontSize.badge),
});

/** A smaller print tells more than half a name: «Terrazza panoramica 12 · #4» says by its end which order it is. */
const LONG_ON_PHONE = { ...PHONE, title: [PHONE.title, sized(fontSize.small)] };
const PHONE_TITLE_CHARS = 18;

const TABLET = StyleSheet.create({
  heading: { flexDirection: 'row', alignItems: 'center', columnGap: spacing.md },
  title: { flexShrink: 1, ...sized(fontSize.title) },
  // What the title leaves: were the two to shrink together, a hair's breadth would cost the title its last letters.
  context: { flex: 1, ...sized(fontSize.small) },
});

const styles = StyleSheet.create({
  // Above the page, or it would cut the shadow.
  slot: { zIndex: 1, backgroundColor: colors.background },
  capsule: {
    flexDirection: 'row',
    alignItems: 'center',
    // Higher where the device's texts are large.
    minHeight: APP_BAR_CAPSULE_DP,
    margin: APP_BAR_MARGIN_DP,
    paddingHorizontal: spacing.xs,
    gap: spacing.sm,
    borderWidth: stroke.thin,
    borderColor: colors.barEdge,
    borderRadius: floatRadius.bar,
    backgroundColor: colors.surface,
    ...floatShadow.bar,
  },
  // What a finger needs around them reaches over the edges of the bar.
  controls: { flexDirection: 'row', alignItems: 'center', height: APP_BAR_BUTTON_DP, gap: spacing.sm },
  tight: { gap: spacing.xs },
  button: { width: APP_BAR_BUTTON_DP, height: APP_BAR_BUTTON_DP, borderRadius: floatRadius.button },
  heading: { flex: 1, minWidth: 0, minHeight: APP_BAR_BUTTON_DP, borderRadius: floatRadius.button },
  title: { flexDirection: 'row', alignItems: 'center', flexShrink: 1, gap: spacing.xs },
  context: { color: colors.barContext },
});
