import { PosButton, type PosButtonProps } from '../../ui/kit/controls/pos-button';
import { useDoubleTapShield } from '../../ui/kit/double-tap-shield';

/**
 * Leads on from a stage, and may take money or close a warning. Whoever taps it has read its label: a tap meant for what
 * stood there before, or for another amount, does nothing.
 */
export const StageButton = (button: PosButtonProps) => (
  <PosButton {...button} style={useDoubleTapShield(button.label, null)} />
);
