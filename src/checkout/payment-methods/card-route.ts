import type { CardTerminalFault } from '../../card/card-terminal-usable';
import { PAYMENT_METHOD_RULES } from '../../domain/payments/payment-methods';
import type { PaymentMethod } from '../../domain/payments/payment-vocabulary';

type ChosenCardTerminal =
  | { kind: 'ready'; name: string }
  | { kind: 'unusable'; name: string; reason: CardTerminalFault };

export interface CardSetup {
  terminal: ChosenCardTerminal | null;
  /** Whether a card payment only counts once the terminal has said so. */
  requireCardOutcome: boolean;
  /** The device that the cloud charges for this till, when it does. */
  cloudDevice: { enabled: boolean } | null;
}

/** How a card is charged: by the terminal, or with the amount keyed on it by hand. */
export type CardRoute = { kind: 'terminal' | 'manual' } | { kind: 'blocked'; reason: string };

const INCOMPLETE: Record<Exclude<CardTerminalFault, 'disabled'>, (name: string) => string> = {
  no_address: (name) =>
    `Il terminale «${name}» non ha un indirizzo: si mette dal gestionale, in Dispositivi › Terminali di pagamento.`,
  no_tid: (name) =>
    `Il terminale «${name}» non ha un id terminale valido: lo trovi sullo scontrino del terminale e si scrive dal gestionale, in Dispositivi › Terminali di pagamento.`,
};

export const isTerminalMethod = (method: PaymentMethod): boolean => PAYMENT_METHOD_RULES[method].taken === 'terminal';

export function cardRoute({ terminal, requireCardOutcome, cloudDevice }: CardSetup): CardRoute {
  if (cloudDevice) return { kind: cloudDevice.enabled ? 'terminal' : 'manual' };
  if (terminal?.kind === 'ready') return { kind: 'terminal' };
  if (!terminal || terminal.reason === 'disabled' || !requireCardOutcome) return { kind: 'manual' };
  return { kind: 'blocked', reason: INCOMPLETE[terminal.reason](terminal.name) };
}
