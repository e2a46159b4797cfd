import { StyleSheet, View } from 'react-native';
import { Panel } from '../../../ui/kit/surfaces/panel';
import { PosText } from '../../../ui/kit/text/pos-text';
import { spacing } from '../../../ui/kit/theme';
import { StepFrame } from '../step-frame';
import type { CompileStepProps } from '../step-props';
import { notDoneReason } from './not-done-reason';
import { recapOf } from './recap';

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
