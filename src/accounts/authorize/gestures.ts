import type { PermissionKey } from '../../domain/permission-keys';

interface ProtectedGesture {
  permission: PermissionKey;
  title: string;
  /** What stands after "<name> non può ": about what has that name, or about so many lines. */
  question(subject?: string | number): string;
  /** For how long one approval holds, where it isn't for this once. */
  holds?: string;
}

const NOT_ALLOWED = 'Permessi insufficienti';

/** What not everybody may do on the till, and how the dialog asks for somebody who may. */
const GESTURES = {
  priceChange: {
    permission: 'order.priceChange',
    title: NOT_ALLOWED,
    question: (subject) =>
      typeof subject === 'number'
        ? `cambiare il prezzo di ${subject} righe`
        : `cambiare il prezzo di ${subject ? `«${subject}»` : 'questa riga'}`,
  },
  discount: {
    permission: 'order.discount',
    title: NOT_ALLOWED,
    question: () => 'fare uno sconto su questo ordine',
  },
  removeFired: {
    permission: 'order.removeFired',
    title: NOT_ALLOWED,
    question: (subject) =>
      typeof subject === 'number'
        ? `togliere ${subject} righe già inviate`
        : subject
          ? `togliere «${subject}», già inviato`
          : 'togliere una riga già inviata',
  },
  cancel: {
    permission: 'order.cancel',
    title: NOT_ALLOWED,
    question: () => 'annullare questo ordine',
  },
  changeTill: {
    permission: 'till.change',
    title: NOT_ALLOWED,
    question: () => 'cambiare cassa o sede',
  },
  transferHub: {
    permission: 'hub.transfer',
    title: NOT_ALLOWED,
    question: () => 'spostare l’hub su questo tablet',
  },
  quickEdit: {
    permission: 'menu.quickEdit',
    title: 'Modifica menu: serve admin',
    question: () => 'modificare il menu',
    holds: 'vale fino a «Fine modifica»',
  },
  moveOrder: {
    permission: 'order.move',
    title: 'Per spostare l’ordine serve admin',
    question: () => 'spostare l’ordine',
  },
  discardOrder: {
    permission: 'order.discard',
    title: 'Per scartare l’ordine serve admin',
    question: () => 'scartare questo ordine',
  },
  settlePayment: {
    permission: 'payment.write',
    title: NOT_ALLOWED,
    question: () => 'decidere di questo incasso',
  },
} as const satisfies Record<string, ProtectedGesture>;

export type Gesture = keyof typeof GESTURES;

export const protectedGesture = (gesture: Gesture): ProtectedGesture => GESTURES[gesture];

export const requiredPermission = (gesture: Gesture): PermissionKey => GESTURES[gesture].permission;
