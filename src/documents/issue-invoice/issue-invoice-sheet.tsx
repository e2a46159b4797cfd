import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { graphqlExecutor } from '../../api/execute-graphql';
import { PosButton } from '../../ui/kit/controls/pos-button';
import { PosPressable } from '../../ui/kit/controls/pos-pressable';
import { Stack } from '../../ui/kit/layout/stack';
import { useObserved } from '../../ui/kit/observed';
import { MIN_TARGET_DP } from '../../ui/kit/sizes';
import { PosDialog } from '../../ui/kit/surfaces/pos-dialog';
import { dayLabel } from '../../ui/kit/text/days';
import { formatEuro } from '../../ui/kit/text/euro';
import { PosIcon } from '../../ui/kit/text/pos-icon';
import { PosText } from '../../ui/kit/text/pos-text';
import { spacing } from '../../ui/kit/theme';
import { useTill } from '../../ui/navigation/till';
import {
  createWorkInvoiceVariables,
  initialChecked,
  issueSummary,
  toggleChecked,
  type InvoicePayment,
} from './invoice-selection';
import { forgetInvoiceFailure, invoiceAttempts, issueInvoice, UNANSWERED } from './issue-invoice';

export interface IssueInvoiceSheetProps {
  customerId: string;
  customerName: string;
  payments: readonly InvoicePayment[];
  onDismiss: () => void;
  /** These two come after `onDismiss` too: what is under way goes on. */
  onIssued: () => void;
  onIssueFailed: () => void;
}

/** One invoice over a customer's payments that wait for it. Each customer gets a sheet of their own. */
export function IssueInvoiceSheet({
  customerId,
  customerName,
  payments,
  onDismiss,
  onIssued,
  onIssueFailed,
}: IssueInvoiceSheetProps) {
  const { locationId } = useTill();
  const [checked, setChecked] = useState(() => initialChecked(payments));
  const { isRunning = false, error = null } = useObserved(invoiceAttempts).get(customerId) ?? {};
  const { label, enabled } = issueSummary(payments, checked);

  async function issue(): Promise<void> {
    const variables = createWorkInvoiceVariables(locationId, customerId, payments, checked);
    const isIssued = await issueInvoice(graphqlExecutor, variables);
    if (isIssued === true) onIssued();
    if (isIssued === false) onIssueFailed();
  }

  const close = () => {
    forgetInvoiceFailure(customerId);
    onDismiss();
  };

  function offReason(): string | undefined {
    if (isRunning) return 'Emissione in corso…';
    if (error === UNANSWERED) return UNANSWERED;
    return enabled ? undefined : 'Spunta almeno un ordine.';
  }

  return (
    <PosDialog
      visible
      title="Emetti fattura"
      page={payments.map(({ id }) => id).join()}
      problem={error}
      onDismiss={isRunning ? undefined : close}
      actions={<PosButton label={label} shape="pill" disabledReason={offReason()} onPress={() => void issue()} />}
      cancel={<PosButton label="Annulla" variant="outlined" color="neutral" onPress={close} />}
    >
      <Stack gap="md">
        <View>
          <PosText weight="medium">{customerName}</PosText>
          <PosText variant="caption" tone="muted">
            Togli la spunta agli ordini che non vuoi fatturare adesso: restano in «Da fatturare».
          </PosText>
        </View>
        <View>
          {payments.map((payment) => (
            <PaymentRow
              key={payment.id}
              payment={payment}
              isChecked={checked.has(payment.id)}
              onPress={isRunning ? undefined : () => setChecked((before) => toggleChecked(before, payment.id))}
            />
          ))}
        </View>
      </Stack>
    </PosDialog>
  );
}

interface PaymentRowProps {
  payment: InvoicePayment;
  isChecked: boolean;
  onPress?: () => void;
}

function PaymentRow({ payment: { orderNumber, date, grossCents }, isChecked, onPress }: PaymentRowProps) {
  const text = `${orderNumber === null ? 'Ordine' : `Ordine ${orderNumber}`} · ${dayLabel(date)}`;
  return (
    <PosPressable
      accessibilityRole="checkbox"
      accessibilityLabel={text}
      accessibilityState={{ checked: isChecked }}
      onPress={onPress}
      style={styles.row}
    >
      <PosIcon name={isChecked ? 'square-check' : 'square'} tone={isChecked ? 'primary' : 'muted'} />
      <PosText style={styles.text}>{text}</PosText>
      <PosText style={styles.amount}>{formatEuro(grossCents)}</PosText>
    </PosPressable>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: spacing.sm, minHeight: MIN_TARGET_DP },
  text: { flex: 1 },
  amount: { fontVariant: ['tabular-nums'] },
});
