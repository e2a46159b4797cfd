import { useLayoutEffect, useMemo, useRef } from 'react';
import { Platform, StyleSheet, View, type Insets, type StyleProp, type ViewProps, type ViewStyle } from 'react-native';
import { GestureDetector, useTapGesture } from 'react-native-gesture-handler';
import { useSharedValue, withTiming } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { longPressPulse } from '../../../platform/haptics';
import { asOwnTap } from '../own-tap';
import { assistiveProps } from './assistive-props';
import { Veil } from './veil';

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
const NOT_HELD = -1;
const HELD = -2;
/** The first frame after the touch shows the veil already. */
const VEIL_AT_ONCE = 0.4;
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
  const { tap, pressed } = useTouch({ onPress, onLongPress, onHiddenLongPress }, !disabled, hitSlop);
  const veiled = pressedVeil && !disabled;
  return (
    <GestureDetector gesture={tap}>
      <View
        onStartShouldSetResponder={veiled ? claimTouch : undefined}
        {...view}
        {...(accessible
          ? assistiveProps({
              role: accessibilityRole,
              state: disabled ? { ...accessibilityState, disabled } : accessibilityState,
              press: disabled || !onPress ? undefined : asOwnTap(onPress),
              longPress: disabled || !onLongPress ? undefined : asOwnTap(onLongPress),
            })
          : NOT_ACCESSIBLE)}
        style={style}
      >
        {children}
        {veiled && <Veil pressed={pressed} {...edgesOf(style)} />}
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
  const pressed = useSharedValue(0);
  // The timer of the long press, then `HELD` until the finger lifts.
  const hold = useSharedValue(NOT_HELD);

  const config = useMemo(() => {
    const press = asOwnTap(() => latest.current.onPress?.());
    const longPress = asOwnTap(() => {
      const { onLongPress, onHiddenLongPress } = latest.current;
      if (onHiddenLongPress) return onHiddenLongPress();
      longPressPulse();
      onLongPress?.();
    });
    return {
      enabled,
      hitSlop,
      maxDuration: ANY_TIME_MS,
      // For the browser: a finger that starts on a button may scroll the page, and holding it opens no menu. The
      // detector takes both too, but forgets them as soon as it is given its gesture.
      touchAction: 'manipulation',
      enableContextMenu: false,
      // A browser has no second thread for it, and making the animated detector takes longer than the control itself.
      disableReanimated: Platform.OS === 'web',
      onBegin: () => {
        'worklet';
        pressed.set(Math.max(pressed.get(), VEIL_AT_ONCE));
        pressed.set(withTiming(1, VEIL_IN));
        hold.set(NOT_HELD);
        if (holdMs === 0) return;
        const taken = () => {
          hold.set(HELD);
          scheduleOnRN(longPress);
        };
        hold.set(setTimeout(taken, holdMs) as unknown as number);
      },
      onActivate: () => {
        'worklet';
        if (hold.get() !== HELD) scheduleOnRN(press);
      },
      onFinalize: () => {
        'worklet';
        pressed.set(withTiming(0, VEIL_OUT));
        if (hold.get() >= 0) clearTimeout(hold.get());
      },
    };
  }, [enabled, hitSlop, holdMs, latest, pressed, hold]);

  return { tap: useTapGesture(config), pressed };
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
