import type { CardStage } from '../../card/card-payment-outcome';
import { formatCents } from '../../domain/money/cents';
import type { CardVerdictStage, CheckoutStage, StoppedStage } from '../dialog/checkout-state';
import type { CardStop } from './card-charge';

export const CARD_PROGRESS_TEXT: Record<CardStage, string> = {
  preparing: 'Preparo la richiesta per il terminale…',
  sent: 'Richiesta inviata: fai passare la carta sul terminale.',
  awaiting_result: 'Aspetto l’esito dal terminale…',
  storing: 'Scrivo com’è andata…',
};

const STOP_LOOKS: Partial<Record<CardStop['code'], Pick<StoppedStage, 'icon' | 'tone'>>> = {
  declined: { icon: 'circle-x', tone: 'danger' },
  unknown: { icon: 'clock', tone: 'warning' },
};

export const stoppedStageOf = ({ code, title, body, canRetry }: CardStop): StoppedStage => ({
  kind: 'stopped',
  tone: 'warning',
  ...STOP_LOOKS[code],
  title,
  body,
  canRetry,
});

/** What a stage tells that somebody has to read before they go on, wherever they are by then. */
export function noticeOf(stage: CheckoutStage): { title: string; body: string } | null {
  if (stage.kind === 'card_verdict') return askedVerdictText(stage);
  return stage.kind === 'stopped' || stage.kind === 'unreachable' ? stage : null;
}

const VERDICT_TEXTS: Record<CardVerdictStage['verdict'], (amount: string) => { title: string; body: string }> = {
  paid: (amount) => ({ title: 'Pagato sul terminale', body: `${amount} registrato. Niente altro da fare.` }),
  not_paid: () => ({ title: 'Non pagato sul terminale', body: 'Nessun addebito. L’ordine resta da pagare.' }),
  pending: () => ({
    title: 'Pagamento in sospeso',
    body: 'Il terminale non ha confermato questo pagamento. Guarda il suo scontrino prima di incassare in altro modo.',
  }),
};

export const askedVerdictText = ({ verdict, amountCents }: Pick<CardVerdictStage, 'amountCents' | 'verdict'>) =>
  VERDICT_TEXTS[verdict](formatCents(amountCents));
