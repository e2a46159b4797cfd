import type { RegisterButtonId } from '../../domain/register/layout/buttons';
import type { SelectionStore } from '../selection/selection-store';

/** What one button of the register does now. */
export interface RegisterAction {
  onPress: () => void;
  onLongPress?: () => void;
  /** Why the button is off. */
  reason?: string;
  /** What a button that is off does with a tap: it tells why, or it stays put. */
  offBehaviour: 'explain' | 'hold';
  lit?: boolean;
}

/** A button without an action isn't drawn. */
export type RegisterActions = { readonly [id in RegisterButtonId]?: RegisterAction };

/** Lets whoever draws buttons follow the selection without the whole register being drawn again. */
export interface RegisterActionsFeed {
  /** With no line selected. */
  base: RegisterActions;
  selection: SelectionStore;
  build(selectedItemIds: readonly string[]): RegisterActions;
}
