import type { StyleProp, ViewStyle } from 'react-native';
import type { RegisterButtonConfig } from '../../domain/register/layout/buttons';
import { ZoneText } from '../../menu/tiles/register-appearance';
import { keypadBlockText } from '../../sync/refusals/rule-text';
import { PosButton, type PosButtonProps } from '../../ui/kit/controls/pos-button';
import { useDoubleTapShield } from '../../ui/kit/double-tap-shield';
import type { IconName } from '../../ui/kit/text/icon-glyphs';
import { TextScale, useTextScale } from '../../ui/kit/text/text-scale';
import { fontSize } from '../../ui/kit/theme';
import { registerButtonLabel } from '../actions/button-label';
import type { ButtonContent, LabelledButton } from '../actions/tile/button-content';
import { useButtonFit } from '../actions/tile/use-button-fit';
import { useKeypadConfirmState } from '../keypad/use-keypad-confirm-state';
import type { RegisterViewProps } from '../screen/register-view-props';
import { submitSlot, type SubmitSlot, type SubmitVariant } from './submit-slot';

export interface SubmitButtonProps extends Pick<
  RegisterViewProps,
  'confirmState' | 'newLineCount' | 'firedLineCount' | 'canWrite' | 'isOpen' | 'onAskSubmit'
> {
  variant?: SubmitVariant;
  /** As a business set it up; without it the button shows its icon alone. */
  look?: RegisterButtonConfig;
  /** How large its place is, in a layout that knows it. */
  room?: LabelledButton['room'];
  style?: StyleProp<ViewStyle>;
}

/** Sends the order to the kitchen, and while something is being typed applies that instead. */
export function SubmitButton({ variant = 'send_confirm', look, room, style, ...order }: SubmitButtonProps) {
  const keyed = useKeypadConfirmState(order.confirmState);
  const slot = submitSlot(variant, keyed);
  // Whoever confirms with a double tap doesn't mean to send the order as well.
  const shield = useDoubleTapShield(slot.kind);
  const button =
    slot.kind === 'confirm'
      ? { disabledReason: slot.reason, onPress: () => keyed?.confirm() }
      : { disabledReason: sendOffReason(order), onPress: order.onAskSubmit, color: 'secondary' as const };
  return (
    <ZoneText zone="actionButtons">
      <SlotButton {...button} {...{ look, room }} kind={slot.kind} style={[style, slot.kind === 'send' && shield]} />
    </ZoneText>
  );
}

/** Why the order can’t be sent; undefined when it can. */
function sendOffReason({
  canWrite,
  isOpen,
  newLineCount,
  firedLineCount,
}: Pick<SubmitButtonProps, 'canWrite' | 'isOpen' | 'newLineCount' | 'firedLineCount'>) {
  if (!canWrite) return keypadBlockText('no_write_permission');
  if (!isOpen) return 'l’ordine è chiuso altrove: mandarlo adesso lo bloccherebbe, e non si sincronizza più';
  return newLineCount + firedLineCount === 0 ? 'niente da mandare e niente da ristampare' : undefined;
}

const ICONS: Record<SubmitSlot['kind'], IconName> = { send: 'send', confirm: 'check' };
const SPOKEN: Record<SubmitSlot['kind'], string> = { send: 'Manda in cucina', confirm: 'Conferma' };

const CONTENTS: Record<ButtonContent, (icon: IconName) => Partial<PosButtonProps>> = {
  icon: (icon) => ({ icon }),
  icon_text: (icon) => ({ icon, stacked: true }),
  icon_text_inline: (leadingIcon) => ({ leadingIcon }),
  text: () => ({}),
};

interface SlotButtonProps
  extends Pick<SubmitButtonProps, 'look' | 'room'>, Omit<PosButtonProps, 'label' | 'icon' | 'leadingIcon' | 'stacked'> {
  kind: SubmitSlot['kind'];
}

function SlotButton({ kind, look, room = null, ...button }: SlotButtonProps) {
  const display = look ? (look.display ?? 'icon_text') : 'icon';
  const label = look && display !== 'icon' ? registerButtonLabel(look) : SPOKEN[kind];
  const { content, labelSize } = useButtonFit('caption', { display, label, hasIcon: true, room });
  const usualScale = useTextScale();
  // A label that was to stand alone has two lines for itself.
  const scale = display === 'text' ? usualScale : labelSize / fontSize[content === 'icon_text' ? 'caption' : 'body'];
  return (
    <TextScale scale={scale}>
      <PosButton {...button} {...CONTENTS[content](ICONS[kind])} label={label} />
    </TextScale>
  );
}
