import type { SharedValue } from 'react-native-reanimated';

/** The list, as its rows see it. It stays the same for the list's life, so that no row is drawn again for it. */
export interface RowHost {
  press(ids: readonly string[]): void;
  step(id: string, by: 1 | -1): void;
  split(id: string): void;
  canSplit(id: string): boolean;
  /** Whether a stepper leaves no room for a name beside an amount. */
  isNarrow(textScale: number): boolean;
  measured(id: string, height: number): void;
  heightOf(id: string): number;
  /** How far the finger is from where it took hold of the row. */
  dragged: SharedValue<number>;
  drag(id: string, dy: number): void;
  endDrag(id: string, isDropped: boolean): void;
}
