import { formatCents } from '../../domain/money/cents';
import { PosText } from '../../ui/kit/text/pos-text';
import type { Checkout } from '../dialog/checkout';
import type { CardCheckoutStage, CardVerdictStage, CardWaitStage, UnreachableStage } from '../dialog/checkout-state';
import { wayOut, type Stage } from '../dialog/stage';
import { StageButton } from '../dialog/stage-button';
import { StatusBlock, type StatusBlockProps } from '../dialog/status-block';
import { STORING_STAGE } from '../dialog/storing-stage';
import { askedVerdictText, CARD_PROGRESS_TEXT } from './card-texts';

/** What the checkout shows while a card is charged, and after. */
export function cardStageOf(checkout: Checkout, stage: CardCheckoutStage): Stage {
  if (stage.kind === 'card') return stage.progress === 'storing' ? STORING_STAGE : WAITS[stage.phase](checkout, stage);
  return stage.kind === 'card_verdict' ? verdictStage(checkout, stage) : unreachableStage(checkout, stage);
}

/** The guest is paying: only the terminal can call that off. */
const stays = () => {};

const WAITS: Record<CardWaitStage['phase'], (checkout: Checkout, stage: CardWaitStage) => Stage> = {
  waiting: ({ card }, { progress, amountCents, isSlow }) => ({
    body: (
      <StatusBlock icon="credit-card" tone="info" title={CARD_PROGRESS_TEXT[progress]}>
        <Amount cents={amountCents} />
        <PosText>
          Per annullare il pagamento <PosText weight="bold">usa il terminale</PosText>: la cassa riceve l’esito da sola.
        </PosText>
        {isSlow && (
          <PosText variant="caption" tone="warning" accessibilityLiveRegion="polite">
            Nessuna risposta dal terminale da 15 secondi.
          </PosText>
        )}
      </StatusBlock>
    ),
    cancel: isSlow && wayOut('L’esito non arriva?', card.askToStop),
    onDismiss: stays,
    width: 640,
  }),
  confirm: ({ card }) => ({
    title: 'Smettere di aspettare?',
    text: 'La cassa smette di aspettare e chiede l’esito al terminale.',
    icon: { name: 'triangle-alert', tone: 'warning' },
    body: (
      <PosText>
        <PosText weight="bold">Il pagamento sul terminale NON viene annullato.</PosText> Se il cliente ha già pagato,
        risulta pagato. Per annullare davvero, usa il terminale.
      </PosText>
    ),
    actions: <StageButton label="Chiedi l’esito" color="warning" onPress={card.stopWaiting} />,
    cancel: wayOut('Continua ad aspettare', card.keepWaiting),
    onDismiss: stays,
    width: 540,
  }),
  asking: (_checkout, { amountCents }) => ({
    body: (
      <StatusBlock icon="credit-card" tone="info" title="Chiedo l’esito al terminale…">
        <Amount cents={amountCents} />
      </StatusBlock>
    ),
    onDismiss: stays,
    width: 640,
  }),
};

const Amount = ({ cents }: { cents: number }) => <PosText tone="muted">{`Importo ${formatCents(cents)}`}</PosText>;

const VERDICT_LOOKS: Record<CardVerdictStage['verdict'], Pick<StatusBlockProps, 'icon' | 'tone'>> = {
  paid: { icon: 'circle-check', tone: 'success' },
  not_paid: { icon: 'circle-x', tone: 'info' },
  pending: { icon: 'clock', tone: 'warning' },
};

function verdictStage(checkout: Checkout, stage: CardVerdictStage): Stage {
  const { title, body } = askedVerdictText(stage);
  const close = () => checkout.goOn(stage.nextPart);
  return {
    body: (
      <StatusBlock {...VERDICT_LOOKS[stage.verdict]} title={title}>
        <PosText>{body}</PosText>
      </StatusBlock>
    ),
    cancel: wayOut('Chiudi', close),
    onDismiss: close,
    width: 640,
  };
}

const unreachableStage = ({ card, backToMethod }: Checkout, { title, body }: UnreachableStage): Stage => ({
  body: (
    <StatusBlock icon="triangle-alert" tone="warning" title={title}>
      <PosText>{body}</PosText>
    </StatusBlock>
  ),
  actions: (
    <>
      <StageButton label="Procedi manualmente" variant="outlined" onPress={card.recordByHand} />
      <StageButton label="Riprova" onPress={card.tryAgain} />
    </>
  ),
  cancel: wayOut('Annulla', backToMethod),
  width: 720,
});
