import { memo } from 'react';
import Animated, { useAnimatedStyle } from 'react-native-reanimated';
import { veil, type VeilProps } from './veil-look';

/** Memoised, because few redraws of a control change its edges. */
export const Veil = memo(function Veil({ pressed, ...edges }: VeilProps) {
  const opacity = useAnimatedStyle(() => ({ opacity: pressed.get() }));
  return <Animated.View style={[veil, edges, opacity]} />;
});
