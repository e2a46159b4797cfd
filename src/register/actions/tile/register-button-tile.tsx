import { useState } from 'react';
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
export function RegisterButtonTile({ button, action, look: size, style }: RegisterButtonTileProps) {
  const { reason, lit, offBehaviour, onPress, onLongPress } = action;
  const [heightDp, setHeightDp] = useState<number | null>(null);
  // On a part of the page that is put away it has no height, and comes back as it was.
  const measured = (height: number) => height > 0 && setHeightDp(height);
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
      onLayout={display === 'icon_text' ? ({ nativeEvent }) => measured(nativeEvent.layout.height) : undefined}
      style={[box, style]}
    >
      <ZoneText zone={registerButtonTextZone(button.id)}>
        {/* Drawn anew with every ink: on Android a text may keep its old colour when nothing but that changes. */}
        <Content key={ink} {...{ button, display, heightDp, size, ink }} />
      </ZoneText>
      {band !== null && <View style={[styles.band, { backgroundColor: band }]} />}
    </Tile>
  );
}

interface ContentProps {
  button: RegisterButtonConfig;
  display: RegisterButtonDisplay;
  heightDp: number | null;
  size: ButtonSize;
  ink: TileLook['ink'];
}

function Content({ button, display, heightDp, size, ink }: ContentProps) {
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
  const content = fitRegisterButtonContent({
    display,
    heightDp,
    textLineDp: line(scaledFontSize(fontSize[variant], scale)),
    hasIcon: iconName !== null,
    hasText: label !== '',
  });
  return (
    <View style={[styles.content, content === 'icon_text_inline' && styles.inline]}>
      {content !== 'text' && iconName && <PosIcon name={iconName} size="title" tone={ink} />}
      {content !== 'icon' && (
        <PosText variant={variant} weight="medium" tone={ink} numberOfLines={1}>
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
