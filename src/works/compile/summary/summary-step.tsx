import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { PosButton } from '../../../ui/kit/controls/pos-button';
import { Panel } from '../../../ui/kit/surfaces/panel';
import { PosText } from '../../../ui/kit/text/pos-text';
import { spacing } from '../../../ui/kit/theme';
import { useTill } from '../../../ui/navigation/till';
import { useMyStaffMemberId } from '../../data/on-device/use-field-works';
import { CustomerStepper } from '../../detail/complete-customer/customer-stepper';
import { useCompletedCustomer } from '../../detail/use-completed-customer';
import { StepFrame } from '../step-frame';
import type { CompileStepProps } from '../step-props';
import { customerToComplete, notDoneReason } from './not-done-reason';
import { recapOf } from './recap';

export function SummaryStep({ work, caps, customers, timeZone, gestures, onNext, ...frame }: CompileStepProps) {
  const customer = customerToComplete(work, caps, customers);
  useCompletedCustomer(customer !== null, frame.onCustomersChanged);
  const [isCompleting, setCompleting] = useState(false);
  const missing = notDoneReason(work, caps, customers);
  const { locationId } = useTill();
  const recap = recapOf(work, timeZone, useMyStaffMemberId(locationId));
  function finish(): void {
    // The office may have closed it meanwhile, and the cloud closes nothing twice.
    if (work.status !== 'done') gestures.changeStatus({ workId: work.id, status: 'done' });
    onNext();
  }
  return (
    <StepFrame
      stepNumber={frame.stepNumber}
      stepCount={frame.stepCount}
      title="Tutto giusto?"
      onBack={frame.onBack}
      onNext={finish}
      nextLabel="Fatto"
      nextDisabledReason={missing}
      problem={missing}
      agreedTo={JSON.stringify([missing, recap])}
    >
      <Panel style={styles.recap}>
        {recap.map(({ label, value }) => (
          <View key={label}>
            <PosText variant="caption" tone="muted">
              {label}
            </PosText>
            <PosText>{value}</PosText>
          </View>
        ))}
      </Panel>
      {customer && <PosButton label="Completa il cliente" variant="outlined" onPress={() => setCompleting(true)} />}
      {customer && isCompleting && (
        <CustomerStepper
          customer={customer}
          office={caps.officeCustomerWrite}
          onPromoted={() => {
            setCompleting(false);
            frame.onCustomersChanged();
          }}
          onClose={() => setCompleting(false)}
        />
      )}
    </StepFrame>
  );
}

const styles = StyleSheet.create({ recap: { gap: spacing.md } });
