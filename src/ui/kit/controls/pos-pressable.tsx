import { useLayoutEffect, useMemo, useRef } from 'react';
import { StyleSheet, View, type Insets, type StyleProp, type ViewProps, type ViewStyle } from 'react-native';
import { GestureDetector, useTapGesture } from 'react-native-gesture-handler';
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { longPressPulse } from '../../../platform/haptics';
import { colors } from '../theme';
import { assistiveProps } from './assistive-props';

type PressHandlers = {
  onPress?: () => void;
  /** After half a second, with a pulse of the device. */
  onLongPress?: () => void;
  /** After two seconds and without a pulse, for what only we should find. It takes the place of `onLongPress`. */
  onHiddenLongPress?: () => void;
};

export type PosPressableProps = Omit<ViewProps, 'hitSlop'> &
  PressHandlers & {
    disabled?: boolean;
    hitSlop?: number | Insets;
    /** Off for a backdrop that closes what stands over it: it neither darkens nor keeps the touch to itself. */
    pressedVeil?: boolean;
  };

const ANY_TIME_MS = 2 ** 31 - 1;
const LONG_PRESS_MS = 500;
const HIDDEN_LONG_PRESS_MS = 2000;
const VEIL_IN = { duration: 40 };
const VEIL_OUT = { duration: 140 };

export function PosPressable({
  onPress,
  onLongPress,
  onHiddenLongPress,
  disabled = false,
  hitSlop,
  pressedVeil = true,
  accessible = true,
  accessibilityRole,
  accessibilityState,
  style,
  children,
  ...view
}: PosPressableProps) {
  const { tap, veilStyle } = useTouch({ onPress, onLongPress, onHiddenLongPress }, !disabled, hitSlop);
  const veiled = pressedVeil && !disabled;
  return (
    <GestureDetector gesture={tap} touchAction="manipulation" enableContextMenu={false}>
      <View
        onStartShouldSetResponder={veiled ? claimTouch : undefined}
        {...view}
        {...(accessible
          ? assistiveProps({
              role: accessibilityRole,
              state: disabled ? { ...accessibilityState, disabled } : accessibilityState,
              press: disabled ? undefined : onPress,
              longPress: disabled ? undefined : onLongPress,
            })
          : NOT_ACCESSIBLE)}
        style={style}
      >
        {children}
        {veiled && <Animated.View style={[styles.veil, edgesOf(style), veilStyle]} />}
      </View>
    </GestureDetector>
  );
}

const NOT_ACCESSIBLE = { accessible: false, focusable: false };
const claimTouch = () => true;

/**
 * One recogniser follows the touch from its start to its end, on the thread that draws, so that the veil shows and a
 * long press is told from a tap even while the app is busy.
 */
function useTouch(handlers: PressHandlers, enabled: boolean, hitSlop: PosPressableProps['hitSlop']) {
  const latest = useLatest(handlers);
  const holdMs = handlers.onHiddenLongPress ? HIDDEN_LONG_PRESS_MS : handlers.onLongPress ? LONG_PRESS_MS : 0;
  const veil = useSharedValue(0);
  const holdTimer = useSharedValue(0);
  const held = useSharedValue(false);

  const config = useMemo(() => {
    const press = () => latest.current.onPress?.();
    const longPress = () => {
      const { onLongPress, onHiddenLongPress } = latest.current;
      if (onHiddenLongPress) return onHiddenLongPress();
      longPressPulse();
      onLongPress?.();
    };
    return {
      enabled,
      hitSlop,
      maxDuration: ANY_TIME_MS,
      onBegin: () => {
        'worklet';
        veil.value = withTiming(1, VEIL_IN);
        held.value = false;
        if (holdMs === 0) return;
        holdTimer.value = setTimeout(() => {
          held.value = true;
          scheduleOnRN(longPress);
        }, holdMs) as unknown as number;
      },
      onActivate: () => {
        'worklet';
        if (!held.value) scheduleOnRN(press);
      },
      onFinalize: () => {
        'worklet';
        veil.value = withTiming(0, VEIL_OUT);
        clearTimeout(holdTimer.value);
      },
    };
  }, [enabled, hitSlop, holdMs, latest, veil, holdTimer, held]);

  const tap = useTapGesture(config);
  const veilStyle = useAnimatedStyle(() => ({ opacity: veil.value }));
  return { tap, veilStyle };
}

/** Always the handlers of the last redraw, and none once the control is gone. */
function useLatest(handlers: PressHandlers) {
  const latest = useRef<PressHandlers>({});
  useLayoutEffect(() => {
    latest.current = handlers;
    return () => {
      latest.current = {};
    };
  });
  return latest;
}

/** The veil lies over the control's border too, and is as round as the control. */
function edgesOf(style: StyleProp<ViewStyle>): ViewStyle {
  const box = StyleSheet.flatten(style) ?? {};
  const border = box.borderWidth ?? 0;
  return {
    top: -(box.borderTopWidth ?? border),
    right: -(box.borderRightWidth ?? border),
    bottom: -(box.borderBottomWidth ?? border),
    left: -(box.borderLeftWidth ?? border),
    borderRadius: box.borderRadius,
    borderTopLeftRadius: box.borderTopLeftRadius,
    borderTopRightRadius: box.borderTopRightRadius,
    borderBottomLeftRadius: box.borderBottomLeftRadius,
    borderBottomRightRadius: box.borderBottomRightRadius,
  };
}

const styles = StyleSheet.create({
  veil: { position: 'absolute', backgroundColor: colors.pressed, pointerEvents: 'none' },
});
