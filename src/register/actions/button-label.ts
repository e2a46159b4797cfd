import type { RegisterButtonConfig, RegisterButtonId } from '../../domain/register/layout/buttons';

export const REGISTER_BUTTON_LABELS: Readonly<Record<RegisterButtonId, string>> = {
  card: 'Carta',
  cash: 'Contanti',
  checkout: 'Cassa',
  prebill: 'Preconto',
  subtotal: 'Subtotale',
  modifiers: 'Modificatori',
  course: 'Segue',
  note: 'Nota',
  search: 'Cerca',
  mode_amount: 'Prezzo',
  mode_quantity: 'Quantità',
  mode_percent: 'Sconto %',
  mode_discount: 'Sconto €',
  coupon: 'Coupon',
  covers: 'Coperti',
  invoice: 'Fattura',
  clear_order: 'Cestino',
  scan: 'QR',
  send_confirm: 'Manda',
  send: 'Manda',
  confirm: 'Conferma',
};

export const registerButtonLabel = ({ id, label }: Pick<RegisterButtonConfig, 'id' | 'label'>): string =>
  label ?? REGISTER_BUTTON_LABELS[id];
