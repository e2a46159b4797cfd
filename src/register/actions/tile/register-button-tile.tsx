import { memo, useState } from 'react';
import { StyleSheet, View, type StyleProp, type ViewStyle } from 'react-native';
import {
  REGISTER_BUTTON_DEFAULTS,
  registerButtonTextZone,
  type RegisterButtonConfig,
  type RegisterButtonDisplay,
} from '../../../domain/register/layout/buttons';
import { Tile } from '../../../ui/kit/controls/tile';
import { PosIcon } from '../../../ui/kit/text/pos-icon';
import { PosText } from '../../../ui/kit/text/pos-text';
import { scaledFontSize, useTextScale } from '../../../ui/kit/text/text-scale';
import { fontSize, line, radius, spacing } from '../../../ui/kit/theme';
import { smallerLabelSize } from '../../../menu/name-size';
import { TILE_SIDES_DP } from '../../../menu/product-tile';
import { useRegisterButtonStyle, ZoneText } from '../../appearance/register-appearance';
import { registerButtonLabel } from '../button-label';
import type { RegisterAction } from '../register-action';
import { fitRegisterButtonContent } from './button-content';
import { buttonTileLook, type TileLook } from './button-look';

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
  const [room, setRoom] = useState<Room | null>(null);
  // On a part of the page that is put away it has no height, and comes back as it was.
  const measured = ({ width, height }: Room) =>
    height > 0 && setRoom((held) => (held?.width === width && held.height === height ? held : { width, height }));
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

interface Room {
  width: number;
  height: number;
}

interface ContentProps {
  button: RegisterButtonConfig;
  display: RegisterButtonDisplay;
  /** Null until the button has been laid out. */
  room: Room | null;
  size: ButtonSize;
  ink: TileLook['ink'];
}

function Content({ button, display, room, size, ink }: ContentProps) {
  const scale = useTextScale();
  const { glyph, icon: ownIcon } = REGISTER_BUTTON_DEFAULTS[button.id];
  if (glyph !== null) {
    return (
      <PosText variant="title" weight="medium" tone={ink}>
        {glyph}
      </PosText>
    );
  }
  const variant = size === 'large' ? 'body' : 'caption';
  const label = registerButtonLabel(button);
  const iconName = button.icon ?? ownIcon;
  const usualSize = scaledFontSize(fontSize[variant], scale);
  const content = fitRegisterButtonContent({
    display,
    heightDp: room && room.height,
    textLineDp: line(usualSize),
    hasIcon: iconName !== null,
    hasText: label !== '',
  });
  const iconWidth = content === 'icon_text_inline' ? fontSize.title + spacing.xs : 0;
  const smallerSize = room && smallerLabelSize(label, usualSize, room.width - TILE_SIDES_DP - iconWidth);
  return (
    <View style={[styles.content, content === 'icon_text_inline' && styles.inline]}>
      {content !== 'text' && iconName && <PosIcon name={iconName} size="title" tone={ink} />}
      {content !== 'icon' && (
        <PosText
          variant={variant}
          weight="medium"
          tone={ink}
          numberOfLines={1}
          style={smallerSize != null && { fontSize: Math.max(smallerSize, fontSize.overline) }}
        >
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
