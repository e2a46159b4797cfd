import { expect, it } from 'vitest';
import type { RegisterButtonId } from '../../domain/register/layout/buttons';
import { DRAFT_ORDER_TEXT } from '../../sync/refusals/rule-text';
import { buildNewButtonActions } from './new-button-actions';
import { buildRegisterActions, type RegisterActionFacts } from './register-actions';

const AT_TABLE: RegisterActionFacts = {
  canPay: true,
  railOffReason: undefined,
  checkoutOffReason: undefined,
  selectedItemIds: [],
  selectionHasCover: false,
  hasOrderNote: false,
  atTable: true,
  onDraft: false,
  coverOnSale: true,
  keypadMode: null,
};

/** What a tap on a button does, as "what: with what"; undefined where there is no such button. */
function tap(id: RegisterButtonId, changes: Partial<RegisterActionFacts>): string | undefined {
  const facts = { ...AT_TABLE, ...changes };
  let did = 'nothing';
  const does =
    (what: string) =>
    (...args: unknown[]) =>
      void (did = [what, ...args].join(': '));
  const explain = does('explains');
  const extraActions = buildNewButtonActions({
    ...facts,
    handlers: { openInvoice: does('invoice'), clearOrder: does('clear'), scan: does('scan'), explain },
  });
  const handlers = {
    course: does('course'),
    modifiers: does('modifiers'),
    orderNote: does('note'),
    search: does('search'),
    covers: does('covers'),
    pickMode: does('mode'),
    openCheckout: does('checkout'),
    prebill: does('prebill'),
    subtotal: does('subtotal'),
    explain,
  };
  const action = buildRegisterActions({ ...facts, handlers, extraActions })[id];
  action?.onPress();
  return action && did;
}

const CLOSED = 'chiuso';
const ONE = { selectedItemIds: ['fish'] };
const TWO = { selectedItemIds: ['fish', 'wine'] };

it.each<[RegisterButtonId, Partial<RegisterActionFacts>, string | undefined]>([
  ['course', {}, 'course'],
  ['course', ONE, 'explains: Segue: Il «segue» vale su tutto l’ordine, non su una riga: togli la selezione.'],
  ['course', TWO, 'course'],
  ['course', { ...ONE, railOffReason: CLOSED }, 'explains: Segue: chiuso'],
  ['modifiers', ONE, 'modifiers: fish'],
  ['modifiers', TWO, 'explains: Modificatori: Scegli una riga sola per gestirne i modificatori.'],
  ['modifiers', { ...ONE, selectionHasCover: true }, 'explains: Modificatori: Il coperto non ha modificatori.'],
  ['note', { railOffReason: CLOSED }, 'explains: Nota dell’ordine: chiuso'],
  ['note', { onDraft: true }, `explains: Nota dell’ordine: ${DRAFT_ORDER_TEXT}`],
  ['covers', { coverOnSale: false }, 'explains: Coperti: Questa sede non ha il coperto.'],
  ['mode_quantity', { onDraft: true }, 'mode: quantity'],
  ['mode_quantity', { keypadMode: 'quantity' }, 'mode: '],
  ['mode_percent', { onDraft: true }, `explains: Sconto %: ${DRAFT_ORDER_TEXT}`],
  ['cash', {}, 'checkout: cash'],
  ['cash', { checkoutOffReason: 'a zero' }, 'nothing'],
  ['prebill', { checkoutOffReason: 'a zero' }, 'nothing'],
  ['cash', { canPay: false }, undefined],
  ['invoice', { canPay: false }, undefined],
  ['clear_order', { railOffReason: CLOSED }, 'explains: Cestino: chiuso'],
  ['send', {}, 'nothing'],
])('a tap on "%s" with %o', (id, facts, does) => {
  expect(tap(id, facts)).toBe(does);
});
