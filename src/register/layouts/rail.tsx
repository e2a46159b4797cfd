import { memo } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import type { RegisterAppearance } from '../../domain/register/layout/appearance';
import type { RegisterButtonId } from '../../domain/register/layout/buttons';
import { RegisterAppearanceProvider } from '../../menu/tiles/register-appearance';
import { MIN_TARGET_DP } from '../../ui/kit/sizes';
import { spacing, stroke } from '../../ui/kit/theme';
import type { RegisterActions, RegisterActionsFeed } from '../actions/register-action';
import { RegisterButtonTile } from '../actions/tile/register-button-tile';
import { useRegisterActions } from '../actions/use-register-actions';

/** A button beside the order, with the room around it. */
export const RAIL_WIDTH_DP = MIN_TARGET_DP + 2 * (spacing.xs + stroke.thin + spacing.sm);

const LINE_ACTIONS = ['course', 'modifiers', 'note', 'search'] as const;
const KEYPAD_MODES = ['mode_amount', 'mode_quantity', 'mode_percent', 'mode_discount', 'coupon'] as const;
/** Sets what prepares the keypad apart from what acts at once. */
const SOFT_MODES: RegisterAppearance = { buttonStyle: { modes: 'soft' } };

/** The buttons beside the order. Those without room are a swipe away. */
export const Rail = ({ actions }: { actions: RegisterActionsFeed }) => (
  <ScrollView contentContainerStyle={styles.rail}>
    <LineActions actions={actions} />
    <KeypadModes actions={actions.base} />
  </ScrollView>
);

/** What can be done to the order and to the line selected. */
export const LineActions = memo(function LineActions({ actions }: { actions: RegisterActionsFeed }) {
  return <IconTiles ids={LINE_ACTIONS} actions={useRegisterActions(actions)} />;
});

/** What the keypad types. */
export const KeypadModes = memo(function KeypadModes({ actions }: { actions: RegisterActions }) {
  return (
    <RegisterAppearanceProvider appearance={SOFT_MODES}>
      <IconTiles ids={KEYPAD_MODES} actions={actions} />
    </RegisterAppearanceProvider>
  );
});

function IconTiles({ ids, actions }: { ids: readonly RegisterButtonId[]; actions: RegisterActions }) {
  const tiles = ids.flatMap((id) => {
    const action = actions[id];
    return action ? <RegisterButtonTile key={id} button={{ id }} action={action} look="bar" style={styles.tile} /> : [];
  });
  // In a column with others, every tile gets the same share of the height.
  return <View style={[styles.tiles, { flexGrow: tiles.length }]}>{tiles}</View>;
}

const styles = StyleSheet.create({
  // Close together, so that all of them fit beside the keypad of a 10-inch tablet.
  rail: { flexGrow: 1, padding: spacing.sm, gap: spacing.xs },
  tiles: { gap: spacing.xs },
  tile: { flexGrow: 1 },
});
