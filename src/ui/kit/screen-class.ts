import { useSyncExternalStore } from 'react';
import { Dimensions } from 'react-native';

export const WIDE_MIN_WIDTH_DP = 900;
export const PHONE_MAX_WIDTH_DP = 600;
const LOW_MAX_HEIGHT_DP = 480;

const onResize = (changed: () => void) => {
  const subscription = Dimensions.addEventListener('change', changed);
  return () => subscription.remove();
};
const isWide = () => Dimensions.get('window').width >= WIDE_MIN_WIDTH_DP;
const isPhone = () => Dimensions.get('window').width < PHONE_MAX_WIDTH_DP;
const isLow = () => !isPhone() && Dimensions.get('window').height < LOW_MAX_HEIGHT_DP;

export function useIsWide(): boolean {
  return useSyncExternalStore(onResize, isWide);
}

/** A window between the two classes is neither a phone nor wide. */
export function useIsPhone(): boolean {
  return useSyncExternalStore(onResize, isPhone);
}

/** A phone on its side: wide enough, and hardly higher than a few buttons. */
export function useIsLow(): boolean {
  return useSyncExternalStore(onResize, isLow);
}
