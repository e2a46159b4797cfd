import { StyleSheet } from 'react-native';
import { settlePayment } from '../../accounts/authorize/settle-payment';
import { PAYMENT_WRITE_PERMISSION } from '../../accounts/bar/device-mode';
import { CustomerField } from '../../customers/customer-field/customer-field';
import { counted } from '../../domain/counted';
import { hasPermission } from '../../store/permissions/active-permissions';
import { PosButton } from '../../ui/kit/controls/pos-button';
import { useDoubleTapShield } from '../../ui/kit/double-tap-shield';
import { PosDialog } from '../../ui/kit/surfaces/pos-dialog';
import { PosText } from '../../ui/kit/text/pos-text';
import { colors, radius, spacing } from '../../ui/kit/theme';
import { useTill } from '../../ui/navigation/till';
import { discardQuestion } from './discard-question';
import type { FlaggedCommand } from '../../sync/outbox/queue/outbox-queries';
import { Row } from '../../ui/kit/layout/row';
import { Stack } from '../../ui/kit/layout/stack';
import { flaggedText } from './flagged-text';
import { asksForCustomer, returnQuestion } from './payment-question';
import { gestureAnswers, paymentAnswers } from './stuck-answers';
import type { SyncDesk, SyncDeskState } from './sync-desk';

/** More than these would push everything else out of the dialog; the next ones come up as they are settled. */
const SHOWN_GESTURES = 3;

interface StuckGesturesProps {
  desk: SyncDesk;
  shown: SyncDeskState;
}

/** What the cloud refused for good: a person says whether to try again or to give up. */
export function StuckGestures({ desk, shown }: StuckGesturesProps) {
  const { db } = useTill();
  const { stuck, status, discarding, returning } = shown;
  const first = stuck.slice(0, SHOWN_GESTURES);
  // A decision brings the next gesture up under the finger.
  const shield = useDoubleTapShield(first.map(({ id }) => id).join());
  const ofFieldWork = status.flagged - stuck.length;
  const question = discarding && discardQuestion(discarding);
  const giving = returning && returnQuestion(db, returning);
  return (
    <>
      {first.length > 0 && (
        <Stack style={shield}>
          {first.map((command) => (
            <StuckGesture key={command.id} {...{ desk, command }} />
          ))}
        </Stack>
      )}
      {stuck.length > SHOWN_GESTURES && (
        <PosText variant="caption">{othersText(stuck.length - SHOWN_GESTURES)}</PosText>
      )}
      {ofFieldWork > 0 && (
        <PosText variant="caption" tone="muted">
          {fieldWorkText(ofFieldWork)}
        </PosText>
      )}
      <PosDialog
        visible={discarding !== null}
        title={question?.title ?? ''}
        text={discarding && `${flaggedText(db, discarding.command)} ${question?.consequence}`}
        icon={{ name: 'trash-2', tone: 'danger' }}
        onDismiss={desk.keep}
        actions={<PosButton label="Scarta" color="error" onPress={desk.discard} />}
        cancel={<PosButton label="Annulla" color="neutral" variant="outlined" onPress={desk.keep} />}
      />
      <PosDialog
        visible={returning !== null}
        title={giving?.title ?? ''}
        text={giving?.text}
        icon={{ name: 'banknote', tone: 'danger' }}
        onDismiss={desk.keep}
        actions={<PosButton label={giving?.answer ?? ''} color="error" onPress={desk.returnMoney} />}
        cancel={<PosButton label="Annulla" color="neutral" variant="outlined" onPress={desk.keep} />}
      />
    </>
  );
}

interface StuckGestureProps extends Omit<StuckGesturesProps, 'shown'> {
  command: FlaggedCommand;
}

function StuckGesture({ desk, command }: StuckGestureProps) {
  const { db, locationId } = useTill();
  const isPayment = command.kind === 'recordPayment';
  const answers = isPayment ? paymentAnswers(desk, command) : gestureAnswers(desk, command);
  // Whoever may take no money has somebody else answer.
  const allowed = answers.filter(({ needs }) => isPayment || hasPermission(db, locationId, needs));
  return (
    <Stack style={styles.gesture}>
      <PosText>{flaggedText(db, command)}</PosText>
      {allowed.map(({ does }) => (
        <PosText key={does} variant="caption" tone="muted">
          {does}
        </PosText>
      ))}
      {asksForCustomer(command) && hasPermission(db, locationId, PAYMENT_WRITE_PERMISSION) && (
        <CustomerField
          customerId={null}
          forInvoice
          invoiceOnly
          hideQr
          onPick={(customerId) => customerId && desk.payFor(command, customerId)}
          onQueued={desk.kick}
        />
      )}
      <Row wrap>
        {allowed.map(({ label, color, act }) => (
          <PosButton
            key={label}
            label={label}
            color={color}
            variant={color === 'error' ? undefined : 'outlined'}
            onPress={() => (isPayment ? void settlePayment(() => act(command)) : act(command))}
          />
        ))}
      </Row>
    </Stack>
  );
}

const othersText = (count: number): string =>
  count === 1 ? 'e un altro gesto fermo.' : `e altri ${count} gesti fermi.`;

const fieldWorkText = (count: number): string =>
  `${counted(count, 'gesto degli interventi fermo: lo', 'gesti degli interventi fermi: li')} trovi nella pillola degli avvisi e nel dettaglio dell’intervento.`;

const styles = StyleSheet.create({
  gesture: { padding: spacing.md, borderRadius: radius.sm, backgroundColor: colors.surfaceSoft },
});
