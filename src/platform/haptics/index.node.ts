export function longPressPulse(): void {}
