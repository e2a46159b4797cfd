import { StyleSheet, View } from 'react-native';
import type { WorkCustomerItem } from '../../../api/operations/work-customers';
import type { WorkCapabilities } from '../../../domain/works/capabilities';
import { closeMissingText } from '../../../domain/works/close-missing';
import type { FieldWork } from '../../../domain/works/field-work';
import { allowedTransitions } from '../../../domain/works/work-status';
import { Panel } from '../../../ui/kit/surfaces/panel';
import { PosText } from '../../../ui/kit/text/pos-text';
import { spacing } from '../../../ui/kit/theme';
import { localCloseMissing } from '../../data/rules/local-close-missing';
import { detailCards, missingText } from '../cards/detail-cards';
import { StepFrame } from '../step-frame';
import type { CompileStepProps } from '../step-props';
import { recapOf } from './recap';

/** Why the work can't be declared done; null when it can. */
export function notDoneReason(
  work: FieldWork,
  caps: WorkCapabilities,
  customers: readonly WorkCustomerItem[],
): string | null {
  const customerLite = customers.find(({ id }) => id === work.customerId)?.lite;
  const known = customerLite === undefined ? {} : { customerLite };
  const mayBeDone = work.status === 'done' || allowedTransitions(work.status).includes('done');
  return (
    closeMissingText(localCloseMissing(work, known)) ||
    missingText(detailCards(work, caps, known).missing) ||
    (mayBeDone ? null : 'Prima pianifica l’intervento.')
  );
}

export function SummaryStep({ work, caps, customers, timeZone, gestures, onNext, ...frame }: CompileStepProps) {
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
      nextDisabledReason={notDoneReason(work, caps, customers)}
    >
      <Panel style={styles.recap}>
        {recapOf(work, timeZone).map(({ label, value }) => (
          <View key={label}>
            <PosText variant="caption" tone="muted">
              {label}
            </PosText>
            <PosText>{value}</PosText>
          </View>
        ))}
      </Panel>
    </StepFrame>
  );
}

const styles = StyleSheet.create({ recap: { gap: spacing.md } });
