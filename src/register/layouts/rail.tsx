import { memo } from 'react';
import type { RegisterAppearance } from '../../domain/register/layout/appearance';
import type { RegisterButtonId } from '../../domain/register/layout/buttons';
import { RegisterAppearanceProvider } from '../../menu/tiles/register-appearance';
import type { RegisterActions, RegisterActionsFeed } from '../actions/register-action';
import { RegisterButtonTile } from '../actions/tile/register-button-tile';
import { useRegisterActions } from '../actions/use-register-actions';
import { SecondDrawing } from '../../ui/kit/second-drawing';
import { SideButtons, sideButton } from './side-buttons';

/** What can be done to the order and to the line selected. */
const LINE_ACTIONS = ['course', 'modifiers', 'note', 'search'] as const;
/** What the keypad types. */
const KEYPAD_MODES = ['mode_amount', 'mode_quantity', 'mode_percent', 'mode_discount', 'coupon'] as const;
/** Sets what prepares the keypad apart from what acts at once. */
const SOFT_MODES: RegisterAppearance = { buttonStyle: { modes: 'soft' } };

interface RailProps {
  actions: RegisterActionsFeed;
  /** The part of the window's width that the order has. */
  share: number;
}

/** The buttons beside the order. Few of the lines that are added to it change what they do. */
export const Rail = memo(function Rail({ actions: feed, share }: RailProps) {
  const actions = useRegisterActions(feed);
  const count = [...LINE_ACTIONS, ...KEYPAD_MODES].filter((id) => actions[id]).length;
  return (
    <SideButtons count={count} share={share}>
      <SecondDrawing>
        <IconTiles ids={LINE_ACTIONS} actions={actions} />
        <RegisterAppearanceProvider appearance={SOFT_MODES}>
          <IconTiles ids={KEYPAD_MODES} actions={actions} />
        </RegisterAppearanceProvider>
      </SecondDrawing>
    </SideButtons>
  );
});

const IconTiles = ({ ids, actions }: { ids: readonly RegisterButtonId[]; actions: RegisterActions }) =>
  ids.map((id) => {
    const action = actions[id];
    return action && <RegisterButtonTile key={id} button={{ id }} action={action} look="bar" style={sideButton} />;
  });
