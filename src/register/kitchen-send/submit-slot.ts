import type { RegisterButtonId } from '../../domain/register/layout/buttons';
import { keypadBlockText } from '../../sync/refusals/rule-text';
import type { KeypadConfirmState } from '../keypad/keypad-confirm-store';

const SUBMIT_VARIANTS = ['send_confirm', 'send', 'confirm'] as const;

/** The first one sends, and confirms while something is being typed. */
export type SubmitVariant = (typeof SUBMIT_VARIANTS)[number];

export const isSubmitVariant = (id: RegisterButtonId): id is SubmitVariant =>
  (SUBMIT_VARIANTS as readonly RegisterButtonId[]).includes(id);

/** What the button does now; `reason` is why there is nothing to confirm. */
export type SubmitSlot = { kind: 'send' } | { kind: 'confirm'; reason?: string };

export function submitSlot(variant: SubmitVariant, keyed: KeypadConfirmState | null): SubmitSlot {
  if (variant === 'send' || (variant === 'send_confirm' && !keyed)) return { kind: 'send' };
  if (!keyed) return { kind: 'confirm', reason: 'niente da confermare: scegli una modalità e scrivi un numero' };
  const { canConfirm, offText, block } = keyed;
  if (canConfirm) return { kind: 'confirm' };
  const blockText = block === null ? 'manca ancora qualcosa per confermare' : keypadBlockText(block);
  return { kind: 'confirm', reason: offText ?? blockText };
}
