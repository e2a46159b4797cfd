import { useEffect, useState } from 'react';
import { StyleSheet } from 'react-native';
import { graphqlExecutor } from '../../api/execute-graphql';
import { formatCents } from '../../domain/money/cents';
import { PAYMENT_METHOD_LABELS } from '../../domain/payments/payment-method-labels';
import { pause } from '../../platform/pause';
import { groupedCode, lastValidDay } from '../../printers/copies/voucher-code';
import { PosButton } from '../../ui/kit/controls/pos-button';
import { PosDigitPad } from '../../ui/kit/controls/pos-digit-pad';
import { PosTextInput } from '../../ui/kit/controls/pos-text-input';
import { Field } from '../../ui/kit/forms/field';
import { Stack } from '../../ui/kit/layout/stack';
import { useObserved } from '../../ui/kit/observed';
import { useIsPhone } from '../../ui/kit/screen-class';
import { PosDialog } from '../../ui/kit/surfaces/pos-dialog';
import { PosText } from '../../ui/kit/text/pos-text';
import { fontSize, line, spacing } from '../../ui/kit/theme';
import { useTill } from '../../ui/navigation/till';
import { amountTextAfterKey } from '../amount/amount-text';
import { ChoiceTiles } from '../dialog/choice-tiles';
import { wayOut } from '../dialog/stage';
import { noteMoneyInHand } from '../money-in-hand';
import { checkoutPrinting } from '../services/checkout-printing';
import { giftCardCents, GiftCardSale, saleBlock, type GiftCardSaleState } from './gift-card-sale';
import { GIFT_CARD_AMOUNTS, GIFT_CARD_METHODS } from './gift-card-wish';

export interface SellGiftCardDialogProps {
  locationName: string;
  online: boolean;
  visible: boolean;
  onDismiss(): void;
}

export function SellGiftCardDialog({ online, visible, onDismiss, locationName }: SellGiftCardDialogProps) {
  const { db, locationId } = useTill();
  const [sale] = useState(() => new GiftCardSale(db));
  const state = useObserved(sale.state);
  const { sold, isBusy, isInDoubt } = state;
  const isPaidFor = isBusy || (visible && (isInDoubt || sold !== null));
  useEffect(() => {
    noteMoneyInHand(sale, isPaidFor);
    return () => noteMoneyInHand(sale, false);
  }, [sale, isPaidFor]);
  const isPhone = useIsPhone();
  const leave = () => {
    if (sale.leave()) onDismiss();
  };
  const sell = async () => {
    if (!online) return;
    const isDone = await sale.sell({
      db,
      locationId,
      locationName,
      executor: graphqlExecutor,
      printing: checkoutPrinting,
      sleep: pause,
    });
    if (isDone) onDismiss();
  };
  if (sold) {
    return (
      <PosDialog
        visible={visible}
        title="Gift card venduta"
        onDismiss={leave}
        actions={<PosButton label="Fatto" onPress={leave} />}
      >
        <PosText tone="muted">Codice</PosText>
        <PosText weight="bold" selectable style={isPhone ? styles.codeOnPhone : styles.code}>
          {groupedCode(sold.code)}
        </PosText>
        <PosText tone="muted">{`Valida fino al ${lastValidDay(sold.expiresAt)}`}</PosText>
        <PosText tone="danger" accessibilityRole="alert" style={styles.notice}>
          {sold.notice}
        </PosText>
      </PosDialog>
    );
  }
  const cents = giftCardCents(state);
  return (
    <PosDialog
      visible={visible}
      title="Vendi una gift card"
      width={WIDTH_DP}
      problem={state.errorText}
      onDismiss={leave}
      cancel={wayOut('Annulla', leave)}
      actions={
        <PosButton
          label={cents === null ? 'Incassa e stampa' : `Incassa ${formatCents(cents)} e stampa`}
          disabledReason={saleBlock(state, online)}
          onPress={() => void sell()}
        />
      }
    >
      <SaleForm sale={sale} state={state} />
    </PosDialog>
  );
}

/** The amounts stand in one row. */
const WIDTH_DP = 600;

const AMOUNTS = [
  ...GIFT_CARD_AMOUNTS.map((cents) => ({ id: String(cents), label: formatCents(cents), offReason: null })),
  { id: 'other', label: 'Altro', offReason: null },
];
const METHODS = GIFT_CARD_METHODS.map((id) => ({ id, label: PAYMENT_METHOD_LABELS[id], offReason: null }));
const NOTHING_TO_EXPLAIN = { explained: null, onExplain: () => {} };

function SaleForm({ sale, state }: { sale: GiftCardSale; state: GiftCardSaleState }) {
  const { edit } = sale;
  const { amountCents, typedAmount, method, email } = state;
  return (
    <Stack gap="md">
      <Field label="Importo">
        <ChoiceTiles
          {...NOTHING_TO_EXPLAIN}
          choices={AMOUNTS}
          value={String(amountCents)}
          onChoose={(id) => edit({ amountCents: GIFT_CARD_AMOUNTS.find((cents) => String(cents) === id) ?? 'other' })}
        />
      </Field>
      {amountCents === 'other' && (
        <Stack gap="xs">
          <PosText variant="title" weight="bold">
            {typedAmount === '' ? formatCents(0) : `€${typedAmount}`}
          </PosText>
          <PosDigitPad
            compact
            onKey={(key) => edit({ typedAmount: amountTextAfterKey(sale.state.get().typedAmount, key) })}
          />
        </Stack>
      )}
      <Field label="Pagamento">
        <ChoiceTiles
          {...NOTHING_TO_EXPLAIN}
          choices={METHODS}
          value={method}
          onChoose={(chosen) => edit({ method: chosen })}
        />
      </Field>
      <Field label="Email per mandarla (facoltativa)">
        <PosTextInput
          accessibilityLabel="Email per mandarla"
          keyboardType="email-address"
          autoCapitalize="none"
          autoCorrect={false}
          value={email}
          onChangeText={(text) => edit({ email: text })}
        />
      </Field>
      <PosText variant="caption" tone="muted">
        Nessuno scontrino: si stampa una ricevuta col codice.
      </PosText>
    </Stack>
  );
}

const styles = StyleSheet.create({
  code: { fontSize: fontSize.hero, lineHeight: line(fontSize.hero) },
  // Whoever copies it by hand reads it in one line.
  codeOnPhone: { fontSize: fontSize.heading, lineHeight: line(fontSize.heading) },
  notice: { marginTop: spacing.md },
});
