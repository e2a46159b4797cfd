import { AndroidHaptics, performAndroidHapticsAsync } from 'expo-haptics';

/** The pulse that tells a finger its long press was taken. */
export function longPressPulse(): void {
  // A device without a motor refuses; nobody waits for the pulse.
  performAndroidHapticsAsync(AndroidHaptics.Long_Press).catch(() => {});
}
