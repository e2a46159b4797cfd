/** "20:05" on the clock of this device; empty when the text is no date. */
export function clockTime(instant: string): string {
  const date = new Date(instant);
  if (Number.isNaN(date.getTime())) return '';
  return [date.getHours(), date.getMinutes()].map((part) => String(part).padStart(2, '0')).join(':');
}

export function atTime(instant: string): string {
  const time = clockTime(instant);
  return time && `alle ${time}`;
}
