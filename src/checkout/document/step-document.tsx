import { useState, type ReactNode } from 'react';
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { PAYMENT_METHOD_LABELS } from '../../domain/payments/payment-method-labels';
import type { CheckoutDocument } from '../../domain/payments/payment-vocabulary';
import { Tile } from '../../ui/kit/controls/tile';
import { useIsLow } from '../../ui/kit/screen-class';
import { PosIcon } from '../../ui/kit/text/pos-icon';
import { PosText } from '../../ui/kit/text/pos-text';
import { spacing } from '../../ui/kit/theme';
import type { Checkout } from '../dialog/checkout';
import type { CheckoutView } from '../dialog/checkout-view';
import { ChoiceTiles } from '../dialog/choice-tiles';
import { receiptCustomerNotice } from '../rules/checkout-customer';
import { documentTileOffReason, invoiceTileReason } from './invoice-reasons';
import { LotteryCodeField } from './lottery-code-field';
import { Notice } from './notice';

export interface StepDocumentProps {
  checkout: Checkout;
  view: CheckoutView;
  /** Where the customer is chosen. */
  customerField: ReactNode;
  /** Opens the form on a customer whose data don't do for an invoice. */
  completeCustomer: ReactNode;
  /** While the soft keyboard takes half the screen, nothing else fits. */
  customerOnly: boolean;
}

/** The paper that the guest gets, to whom it is made out, and how they pay. */
export function StepDocument({ checkout, view, customerField, completeCustomer, customerOnly }: StepDocumentProps) {
  const [explained, explain] = useState<string | null>(null);
  const isInvoice = checkout.opened.invoice !== undefined;
  const reasons = { explained, onExplain: explain };
  const isLow = useIsLow();
  // The customer keeps its place between the sections that come and go, or the search would lose its text and the focus.
  return (
    <View style={[styles.step, isLow && styles.lowStep]}>
      {view.cardNotice !== null && !customerOnly && (
        <PosText tone="danger" accessibilityRole="alert">
          {view.cardNotice}
        </PosText>
      )}
      {!isInvoice && !customerOnly && (
        <Section title="1. Tipo di documento">
          <Documents {...{ checkout, view, reasons }} />
        </Section>
      )}
      <Section title={customerOnly ? null : `${isInvoice ? 1 : 2}. Cliente`}>
        {customerField}
        {!customerOnly && <CustomerNotes {...{ view, isInvoice, completeCustomer }} />}
      </Section>
      {view.offers.length > 0 && !customerOnly && (
        <Section title={`${isInvoice ? 2 : 3}. Metodo di pagamento`}>
          <Methods {...{ checkout, view, reasons }} />
        </Section>
      )}
    </View>
  );
}

const LOW_TITLE_DP = 96;

function Section({ title, children }: { title: string | null; children: ReactNode }) {
  const isLow = useIsLow();
  // On a device that enlarges its texts the longest word would break.
  const width = LOW_TITLE_DP * useWindowDimensions().fontScale;
  return (
    <View style={[styles.section, isLow && styles.lowSection]}>
      {title !== null && (
        <PosText weight="medium" accessibilityRole="header" style={isLow && { width }}>
          {title}
        </PosText>
      )}
      <View style={[styles.section, isLow && styles.besideTitle]}>{children}</View>
    </View>
  );
}

interface ChoiceProps {
  checkout: Checkout;
  view: CheckoutView;
  reasons: { explained: string | null; onExplain(id: string | null): void };
}

const DOCUMENT_LABELS: Record<CheckoutDocument, string> = {
  pre_bill: 'Preconto',
  receipt: 'Scontrino',
  invoice: 'Fattura',
};

function Documents({ checkout, view: { plan, customer, outlook, preBillReason }, reasons }: ChoiceProps) {
  const { discardSigner } = checkout.getState();
  const preBill = {
    label: discardSigner === null ? DOCUMENT_LABELS.pre_bill : 'Preconto e scarta',
    offReason: preBillReason,
    onLongPress: checkout.canArmDiscard ? () => void checkout.armDiscard() : undefined,
  };
  return (
    <>
      <ChoiceTiles
        {...reasons}
        choices={plan.documents.map(({ document, enabled }) => ({
          id: document,
          label: DOCUMENT_LABELS[document],
          offReason: documentTileOffReason(document, enabled, customer),
          ...(document === 'pre_bill' && preBill),
        }))}
        value={plan.selection.document}
        onChoose={checkout.pickDocument}
      />
      {outlook.blocked !== null && <PosText tone="danger">{outlook.blocked}</PosText>}
      {!outlook.emitsHere && <Notice text={outlook.notice} />}
    </>
  );
}

interface CustomerNotesProps extends Pick<StepDocumentProps, 'view' | 'completeCustomer'> {
  isInvoice: boolean;
}

function CustomerNotes({ view: { plan, customer, form }, isInvoice, completeCustomer }: CustomerNotesProps) {
  const problem = invoiceTileReason(plan.selection.document, customer);
  return (
    <>
      {form && !isInvoice && <Notice text={receiptCustomerNotice(form.emissionType, customer)} />}
      {problem !== null && <PosText tone="danger">{problem}</PosText>}
      {completeCustomer}
    </>
  );
}

const GIFT_CARD = 'giftCard';

function Methods({ checkout, view: { plan, offers, deliveryNote, lottery, giftCard }, reasons }: ChoiceProps) {
  const methods = offers.map(({ method, label, reason }) => ({ id: method, label, offReason: reason }));
  if (giftCard) methods.push({ id: GIFT_CARD, label: PAYMENT_METHOD_LABELS[GIFT_CARD], offReason: giftCard.offReason });
  return (
    <>
      <ChoiceTiles
        {...reasons}
        choices={methods}
        value={giftCard?.isChosen ? GIFT_CARD : plan.selection.method}
        onChoose={(id) => (id === GIFT_CARD ? checkout.editGiftCard({ isChosen: true }) : checkout.pickMethod(id))}
      />
      {deliveryNote !== null && (
        <Tile selected={deliveryNote} onPress={checkout.toggleDeliveryNote} style={styles.deliveryNote}>
          <PosIcon
            name={deliveryNote ? 'square-check' : 'square'}
            tone={deliveryNote ? 'primary' : 'muted'}
            size="title"
          />
          <PosText>Consegna con DDT</PosText>
        </Tile>
      )}
      {lottery && (
        <LotteryCodeField {...lottery} code={checkout.getState().lotteryCode} onCode={checkout.writeLotteryCode} />
      )}
    </>
  );
}

const styles = StyleSheet.create({
  step: { gap: spacing.lg },
  section: { gap: spacing.sm },
  // Nobody should take money without seeing how it is paid, and a low screen has no height for titles.
  lowStep: { gap: spacing.md },
  lowSection: { flexDirection: 'row', gap: spacing.md },
  besideTitle: { flex: 1 },
  deliveryNote: { flexDirection: 'row', gap: spacing.sm, alignSelf: 'flex-start', paddingHorizontal: spacing.md },
});
