/** The pulse that tells a finger its long press was taken. */
export function longPressPulse(): void {
  navigator.vibrate?.(30);
}
