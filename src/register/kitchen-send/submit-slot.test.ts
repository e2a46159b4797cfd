import { expect, it } from 'vitest';
import type { KeypadConfirmState } from '../keypad/keypad-confirm-store';
import { submitSlot, type SubmitVariant } from './submit-slot';

const typing = (facts: Partial<KeypadConfirmState> = {}): KeypadConfirmState => ({
  mode: 'quantity',
  glyph: '×',
  displayText: '0',
  digits: '0',
  canConfirm: false,
  block: 'needs_a_number',
  offText: null,
  confirm: () => {},
  ...facts,
});

it.each<[SubmitVariant, KeypadConfirmState | null, string]>([
  ['send_confirm', null, 'send'],
  ['send_confirm', typing(), 'Digita un numero.'],
  ['send_confirm', typing({ canConfirm: true, block: null }), 'confirm'],
  ['send_confirm', typing({ offText: 'Ancora niente.' }), 'Ancora niente.'],
  ['send', typing(), 'send'],
  ['confirm', null, 'niente da confermare: scegli una modalità e scrivi un numero'],
])('"%s" while %o is typed', (variant, keyed, expected) => {
  const slot = submitSlot(variant, keyed);
  expect(slot.kind === 'confirm' ? (slot.reason ?? slot.kind) : slot.kind).toBe(expected);
});
