import type { ReactNode } from 'react';
import { StyleSheet, type StyleProp, type ViewStyle } from 'react-native';
import { PosPressable } from '../controls/pos-pressable';
import { colors, floatShadow } from '../theme';
import { Panel } from './panel';
import { PosModal } from './pos-modal';

interface PopoverProps {
  visible: boolean;
  /** What assistive technology calls it, and the button that it makes of everything beside it. */
  label: string;
  closeLabel: string;
  onClose: () => void;
  /** The window is gone, where the platform tells. */
  onHidden?: () => void;
  /** Darkens the page behind it. */
  dimmed?: boolean;
  /** Says where in the window the panel stands, too. */
  style: StyleProp<ViewStyle>;
  children?: ReactNode;
}

/** A panel over the page, which a tap beside it closes. */
export function Popover({
  visible,
  label,
  closeLabel,
  onClose,
  onHidden,
  dimmed = false,
  style,
  children,
}: PopoverProps) {
  return (
    <PosModal
      visible={visible}
      accessibilityLabel={label}
      animationType="fade"
      transparent
      statusBarTranslucent
      navigationBarTranslucent
      onRequestClose={onClose}
      onDismiss={onHidden}
    >
      <PosPressable
        accessibilityRole="button"
        accessibilityLabel={closeLabel}
        pressedVeil={false}
        onPress={onClose}
        style={[StyleSheet.absoluteFill, dimmed && styles.dimmed]}
      />
      <Panel padded={false} style={[styles.panel, style]}>
        {children}
      </Panel>
    </PosModal>
  );
}

const styles = StyleSheet.create({
  dimmed: { backgroundColor: colors.menuScrim },
  panel: { position: 'absolute', ...floatShadow.panel },
});
