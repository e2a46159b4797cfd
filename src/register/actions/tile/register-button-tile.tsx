import { memo, useState } from 'react';
import { StyleSheet, View, type LayoutRectangle, type StyleProp, type ViewStyle } from 'react-native';
import {
  REGISTER_BUTTON_DEFAULTS,
  registerButtonTextZone,
  type RegisterButtonConfig,
} from '../../../domain/register/layout/buttons';
import { Tile } from '../../../ui/kit/controls/tile';
import { PosIcon } from '../../../ui/kit/text/pos-icon';
import { PosText } from '../../../ui/kit/text/pos-text';
import { radius, spacing } from '../../../ui/kit/theme';
import { TILE_SIDES_DP } from '../../../menu/tiles/product-tile';
import { useRegisterButtonStyle, ZoneText } from '../../../menu/tiles/register-appearance';
import { registerButtonLabel } from '../button-label';
import type { RegisterAction } from '../register-action';
import type { LabelledButton } from './button-content';
import { buttonTileLook, type TileLook } from './button-look';
import { useButtonFit } from './use-button-fit';

/** "bar" has room for the icon alone. */
export type ButtonSize = 'small' | 'large' | 'bar';

export interface RegisterButtonTileProps {
  button: RegisterButtonConfig;
  action: RegisterAction;
  look: ButtonSize;
  style?: StyleProp<ViewStyle>;
}

/** One button of the register. */
export const RegisterButtonTile = memo(function RegisterButtonTile(props: RegisterButtonTileProps) {
  const { button, action, look: size, style } = props;
  const { reason, lit, offBehaviour, onPress, onLongPress } = action;
  const [room, setRoom] = useState<LabelledButton['room']>(null);
  // On a part of the page that is put away it has no height, and comes back as it was.
  const measured = ({ width, height: heightDp }: LayoutRectangle) => {
    const widthDp = width - TILE_SIDES_DP;
    if (heightDp === 0) return;
    setRoom((held) => (held?.widthDp === widthDp && held.heightDp === heightDp ? held : { widthDp, heightDp }));
  };
  const display = size === 'bar' ? 'icon' : (button.display ?? 'icon_text');
  const { tone, variant, box, ink, band } = buttonTileLook(button, action, useRegisterButtonStyle(button.id));
  return (
    <Tile
      accessibilityLabel={registerButtonLabel(button)}
      tone={tone}
      variant={variant}
      selected={lit}
      disabledReason={offBehaviour === 'hold' ? reason : undefined}
      reasonHidden
      onPress={onPress}
      onLongPress={onLongPress}
      onLayout={display === 'icon' ? undefined : ({ nativeEvent }) => measured(nativeEvent.layout)}
      style={[box, style]}
    >
      <ZoneText zone={registerButtonTextZone(button.id)}>
        {/* Drawn anew with every ink: on Android a text may keep its old colour when nothing but that changes. */}
        <Content key={ink} {...{ button, display, room, size, ink }} />
      </ZoneText>
      {band !== null && <View style={[styles.band, { backgroundColor: band }]} />}
    </Tile>
  );
});

interface ContentProps extends Pick<LabelledButton, 'display' | 'room'> {
  button: RegisterButtonConfig;
  size: ButtonSize;
  ink: TileLook['ink'];
}

function Content({ button, display, room, size, ink }: ContentProps) {
  const { glyph, icon: ownIcon } = REGISTER_BUTTON_DEFAULTS[button.id];
  const iconName = button.icon ?? ownIcon;
  const label = registerButtonLabel(button);
  const variant = size === 'large' ? 'body' : 'caption';
  const { content, labelSize } = useButtonFit(variant, { display, room, label, hasIcon: iconName !== null });
  if (glyph !== null) {
    return (
      <PosText variant="title" weight="medium" tone={ink}>
        {glyph}
      </PosText>
    );
  }
  return (
    <View style={[styles.content, content === 'icon_text_inline' && styles.inline]}>
      {content !== 'text' && iconName && <PosIcon name={iconName} size="title" tone={ink} />}
      {content !== 'icon' && (
        <PosText variant={variant} weight="medium" tone={ink} numberOfLines={1} style={{ fontSize: labelSize }}>
          {label}
        </PosText>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  content: { alignItems: 'center', gap: spacing.xs, maxWidth: '100%' },
  inline: { flexDirection: 'row' },
  band: {
    position: 'absolute',
    left: spacing.sm,
    right: spacing.sm,
    bottom: spacing.xs,
    height: 4,
    borderRadius: radius.full,
  },
});
