import { houseWall } from './house-zone';

/** "20:05" on the clocks of the house; empty when the text is no date. */
export function clockTime(instant: string): string {
  const time = Date.parse(instant);
  return Number.isNaN(time) ? '' : houseWall(time).toISOString().slice(11, 16);
}

export function atTime(instant: string): string {
  const time = clockTime(instant);
  return time && `alle ${time}`;
}
