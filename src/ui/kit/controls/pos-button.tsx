import { useState, type ReactNode } from 'react';
import { ActivityIndicator, StyleSheet, View, type StyleProp, type ViewStyle } from 'react-native';
import { MIN_TARGET_DP } from '../sizes';
import { PosDialog } from '../surfaces/pos-dialog';
import type { IconName } from '../text/icon-glyphs';
import { PosIcon } from '../text/pos-icon';
import { PosText } from '../text/pos-text';
import { colors, radius, shape as corners, spacing } from '../theme';
import { posButtonLook, type ButtonColor, type ButtonInk, type ButtonVariant } from './button-look';
import { PosPressable } from './pos-pressable';

export type PosButtonProps = {
  label: string;
  /** Shown in place of the label, or over it when `stacked`. */
  icon?: IconName;
  leadingIcon?: IconName;
  onPress?: () => void;
  variant?: ButtonVariant;
  color?: ButtonColor;
  shape?: 'rounded' | 'pill';
  /**
   * Why the button is off, in a short sentence: a tap tells it. Any text turns the button off, an empty one too. One that
   * ends in "…" tells of something under way, and a filled button then shows that it is.
   */
  disabledReason?: string | null;
  /** Keeps a tap from telling the reason. */
  reasonHidden?: boolean;
  stacked?: boolean;
  style?: StyleProp<ViewStyle>;
};

export function PosButton({
  label,
  icon,
  leadingIcon,
  onPress,
  variant = 'filled',
  color = 'primary',
  shape = 'rounded',
  disabledReason,
  reasonHidden = false,
  stacked = false,
  style,
}: PosButtonProps) {
  const off = disabledReason != null;
  const explains = off && !reasonHidden;
  const isAtWork = off && variant === 'filled' && disabledReason.endsWith('…');
  const { box, ink } = posButtonLook(variant, color, off);
  // Before the first time there is no dialog at all: a page has many buttons, and few are ever asked.
  const [explaining, setExplaining] = useState<boolean | null>(null);
  // Or the explanation would come back by itself the next time the button is off.
  if (explaining && !explains) setExplaining(false);

  // Drawn anew with every ink: on Android a text may keep its old colour when nothing but that changes.
  const content = <Content key={`${ink.text} ${ink.icon}`} {...{ label, icon, leadingIcon, stacked, ink }} />;
  return (
    <View style={[styles.outer, style]}>
      <PosPressable
        accessibilityRole="button"
        accessibilityLabel={label}
        accessibilityHint={disabledReason ?? undefined}
        accessibilityState={{ disabled: off && !explains, busy: isAtWork }}
        onPress={explains ? () => setExplaining(true) : off ? undefined : onPress}
        style={[styles.button, shape === 'pill' && styles.pill, stacked && icon && styles.stacked, box]}
      >
        {isAtWork ? <AtWork>{content}</AtWork> : content}
      </PosPressable>
      {explains && explaining !== null && (
        <Explanation reason={disabledReason} visible={explaining} onClose={() => setExplaining(false)} />
      )}
    </View>
  );
}

/** The label keeps its place, and the button its width. */
const AtWork = ({ children }: { children: ReactNode }) => (
  <>
    <View style={styles.unseen}>{children}</View>
    <ActivityIndicator color={colors.muted} style={StyleSheet.absoluteFill} />
  </>
);

type ContentProps = Pick<PosButtonProps, 'label' | 'icon' | 'leadingIcon' | 'stacked'> & { ink: ButtonInk };

function Content({ label, icon, leadingIcon, stacked, ink }: ContentProps) {
  if (icon && !stacked) return <PosIcon name={icon} size="title" tone={ink.icon} />;
  // A phone has no room for «Elimina l’ultimo «Secondi» e 3 piatti» in one line.
  const [variant, lines] = icon ? (['caption', 1] as const) : (['body', 2] as const);
  const text = (
    <PosText
      variant={variant}
      weight="medium"
      tone={ink.text}
      numberOfLines={lines}
      style={[styles.label, !icon && styles.ownLabel]}
    >
      {label}
    </PosText>
  );
  if (icon) {
    return (
      <View style={styles.column}>
        <PosIcon name={icon} size="title" tone={ink.icon} />
        {text}
      </View>
    );
  }
  if (!leadingIcon) return text;
  return (
    <View style={styles.row}>
      <PosIcon name={leadingIcon} tone={ink.icon} />
      {text}
    </View>
  );
}

function Explanation({ reason, visible, onClose }: { reason: string; visible: boolean; onClose: () => void }) {
  return (
    <PosDialog
      visible={visible}
      title="Perché è spento"
      text={reason.charAt(0).toUpperCase() + reason.slice(1)}
      onDismiss={onClose}
      actions={<PosButton label="Ho capito" onPress={onClose} />}
    />
  );
}

const styles = StyleSheet.create({
  // A place that has less room can lower it.
  outer: { maxWidth: '100%', minHeight: MIN_TARGET_DP },
  button: {
    flexGrow: 1,
    paddingHorizontal: spacing.md,
    alignItems: 'center',
    justifyContent: 'center',
    overflow: 'hidden',
    borderRadius: corners.tile,
  },
  pill: { borderRadius: radius.full },
  stacked: { paddingHorizontal: spacing.sm },
  unseen: { maxWidth: '100%', opacity: 0 },
  // In a browser a long word would else not give way to the icon beside it.
  label: { flexShrink: 1, minWidth: 0, textAlign: 'center' },
  ownLabel: { marginVertical: spacing.xs },
  column: { alignItems: 'center', maxWidth: '100%' },
  row: { flexDirection: 'row', alignItems: 'center', gap: spacing.sm, maxWidth: '100%' },
});
