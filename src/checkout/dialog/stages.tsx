import type { ReactNode } from 'react';
import { graphqlExecutor } from '../../api/execute-graphql';
import { CustomerField } from '../../customers/customer-field/customer-field';
import { CompleteCustomerButton } from '../../customers/form/complete-customer-button';
import { formatCents } from '../../domain/money/cents';
import { Stack } from '../../ui/kit/layout/stack';
import { PosText } from '../../ui/kit/text/pos-text';
import { paidStage } from '../amount/paid-stage';
import { StepAmount } from '../amount/step-amount';
import { cardStageOf } from '../card/card-stages';
import { StepDocument } from '../document/step-document';
import type { GiftCardLookup } from '../gift-cards/gift-card-lookup';
import { GiftCardPanel } from '../gift-cards/gift-card-panel';
import { giftCardButton } from '../gift-cards/gift-card-button';
import type { Checkout, CheckoutHost } from './checkout';
import type { StoppedStage } from './checkout-state';
import type { CheckoutView } from './checkout-view';
import { wayOut, type Stage } from './stage';
import { StageButton } from './stage-button';
import { StatusBlock } from './status-block';
import { STORING_STAGE } from './storing-stage';

interface StageProps {
  checkout: Checkout;
  view: CheckoutView;
  host: CheckoutHost;
  /** The card whose code was typed. */
  giftCard: GiftCardLookup;
  /** The soft keyboard is up for the search of a customer. */
  isTyping: boolean;
  onSearching(isSearching: boolean): void;
}

export function stageOf(props: StageProps): Stage {
  const { bill } = props.view;
  const stage = props.checkout.stageOn(bill);
  if (bill.isPaid && (stage.kind === 'amount' || stage.kind === 'document')) return paidStage(props.checkout, bill);
  if (stage.kind === 'amount') return amountStage(props);
  if (stage.kind === 'document') return documentStage(props);
  if (stage.kind === 'gift_card') return giftCardWait(stage.amountCents);
  if (stage.kind === 'storing') return STORING_STAGE;
  if (stage.kind === 'stopped') return stoppedStage(props, stage);
  return cardStageOf(props.checkout, stage);
}

const amountStage = ({ checkout, view }: StageProps): Stage => ({
  body: <StepAmount view={view} onEdit={checkout.editAmount} onUnlockSplit={checkout.unlockSplit} />,
  actions: <StageButton label="Avanti" onPress={checkout.showDocument} />,
  cancel: wayOut('Annulla', checkout.close),
});

function documentStage(stage: StageProps): Stage {
  const { checkout, view, host, isTyping, onSearching } = stage;
  const isInvoice = checkout.opened.invoice !== undefined;
  const { customerId } = view.plan.selection;
  const customerField = (
    <CustomerField
      customerId={customerId}
      forInvoice
      invoiceOnly={isInvoice}
      onPick={checkout.pickCustomer}
      onQueued={host.onChanged}
      onEdited={() => checkout.customerSaved(customerId!)}
      onSearchFocusChange={onSearching}
    />
  );
  const completeCustomer = (
    <CompleteCustomerButton customer={view.customer} onQueued={host.onChanged} onSaved={checkout.customerSaved} />
  );
  const body = <StepDocument {...{ checkout, view, customerField, completeCustomer }} customerOnly={isTyping} />;
  if (isTyping) return { body, compact: true };
  const cancel = isInvoice ? wayOut('Annulla', checkout.close) : wayOut('Indietro', checkout.showAmount);
  if (view.giftCard?.isChosen) return { ...giftCardStage(stage, body), cancel };
  return { body, actions: <Confirm checkout={checkout} view={view} />, cancel };
}

function giftCardStage({ checkout, view, giftCard }: StageProps, body: ReactNode): Stage {
  const { code } = checkout.getState().giftCard;
  const { payCents, label, reason } = giftCardButton(view, giftCard);
  const pay = () => void (payCents !== null && checkout.payByGiftCard(graphqlExecutor, view, payCents));
  return {
    body: (
      <Stack gap="md">
        {body}
        <GiftCardPanel
          code={code}
          onCode={(typed) => checkout.editGiftCard({ code: typed })}
          lookup={giftCard}
          payCents={payCents}
          remainingCents={view.bill.remainingCents}
        />
      </Stack>
    ),
    actions: <StageButton label={label} disabledReason={reason} onPress={pay} />,
  };
}

/** Nobody leaves before the answer: whoever took the money in another way meanwhile would take it twice. */
const giftCardWait = (amountCents: number): Stage => ({
  body: (
    <StatusBlock icon="gift" tone="info" title="Pago con la gift card…">
      <PosText tone="muted">{`Importo ${formatCents(amountCents)}`}</PosText>
    </StatusBlock>
  ),
  onDismiss: () => {},
  width: 640,
});

/** On a phone it has a row of its own: an amount must never be cut. */
const Confirm = ({ checkout, view }: Pick<StageProps, 'checkout' | 'view'>) => (
  <StageButton label={view.label} disabledReason={view.reason} onPress={() => checkout.confirm(view)} />
);

const stoppedStage = (
  { checkout }: StageProps,
  { icon = 'triangle-alert', tone, title, body, canRetry }: StoppedStage,
): Stage => ({
  body: (
    <StatusBlock icon={icon} tone={tone} title={title}>
      <PosText>{body}</PosText>
    </StatusBlock>
  ),
  actions: canRetry ? (
    <StageButton label="Ho capito" onPress={checkout.backToMethod} />
  ) : (
    <StageButton label="Chiudi" onPress={checkout.close} />
  ),
  width: 640,
});
