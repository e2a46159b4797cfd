import type { RegisterButtonConfig } from '../../domain/register/layout/buttons';

export interface QuickPrint {
  /** A courtesy copy comes out with the payment. */
  copy: boolean;
  /** What the kitchen hasn't seen goes there first. */
  sendUnsent: boolean;
}

/** What a payment prints, by the settings of the button that opened it. */
export const resolveQuickPrint = ({
  copy = true,
  sendUnsent = false,
}: RegisterButtonConfig['print'] = {}): QuickPrint => ({
  copy,
  sendUnsent,
});
