import type { ReactNode, Ref } from 'react';
import {
  Pressable,
  StyleSheet,
  type ColorValue,
  type GestureResponderEvent,
  type StyleProp,
  type ViewStyle,
} from 'react-native';
import {
  KeyboardAvoidingView,
  KeyboardAwareScrollView,
  KeyboardEvents,
  KeyboardProvider,
  KeyboardToolbar,
  type KeyboardAwareScrollViewRef,
} from 'react-native-keyboard-controller';
import type { KeyboardBarProps, KeyboardPhase, KeyboardRoomProps, KeyboardScrollProps } from './keyboard';

const EVENTS = {
  showing: 'keyboardWillShow',
  shown: 'keyboardDidShow',
  hidden: 'keyboardDidHide',
} as const satisfies Record<KeyboardPhase, string>;

/** Calls the listener each time the soft keyboard reaches the phase; returns what ends it. */
export function onKeyboard(phase: KeyboardPhase, listener: () => void): () => void {
  const subscription = KeyboardEvents.addListener(EVENTS[phase], listener);
  return () => subscription.remove();
}

/** Stands around the whole app: everything else here only works inside it. */
export function KeyboardRoot({ children }: { children: ReactNode }) {
  return <KeyboardProvider>{children}</KeyboardProvider>;
}

/** Fills its parent down to the soft keyboard. */
export function KeyboardRoom({ clearance, children }: KeyboardRoomProps) {
  return (
    <KeyboardAvoidingView behavior="height" automaticOffset keyboardVerticalOffset={clearance} style={styles.room}>
      {children}
    </KeyboardAvoidingView>
  );
}

/** A scroller that keeps the focused field in sight. */
export function KeyboardScroll({ ref, follow, clearance, ...scroll }: KeyboardScrollProps) {
  return (
    <KeyboardAwareScrollView
      ref={ref as Ref<KeyboardAwareScrollViewRef>}
      enabled={follow}
      bottomOffset={clearance}
      {...scroll}
    />
  );
}

/** A bar over the keyboard: to the field before, to the next, and a button that puts the keyboard away. */
export function KeyboardBar({ colors }: KeyboardBarProps) {
  return (
    <KeyboardToolbar theme={{ light: colors, dark: colors }}>
      <KeyboardToolbar.Prev button={BarButton} />
      <KeyboardToolbar.Next button={BarButton} />
      <KeyboardToolbar.Done button={BarButton} text={BAR_LABELS.Done} />
    </KeyboardToolbar>
  );
}

const BAR_LABELS: Record<string, string> = { Previous: 'Campo precedente', Next: 'Campo successivo', Done: 'Fine' };

type BarButtonProps = {
  accessibilityLabel: string;
  disabled?: boolean;
  onPress: (event: GestureResponderEvent) => void;
  theme: { light: { ripple: ColorValue } };
  style?: StyleProp<ViewStyle>;
  children?: ReactNode;
};

/** The toolbar's own buttons speak English to a screen reader. */
function BarButton({ accessibilityLabel, disabled, onPress, theme, style, children }: BarButtonProps) {
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={BAR_LABELS[accessibilityLabel]}
      disabled={disabled}
      onPress={onPress}
      android_ripple={{ color: theme.light.ripple, borderless: true }}
      style={style}
    >
      {children}
    </Pressable>
  );
}

const styles = StyleSheet.create({ room: { flex: 1 } });
