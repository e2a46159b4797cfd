import { StyleSheet, View } from 'react-native';
import { useCloseAlertPanel } from '../../ui/alerts/close-alert-panel';
import { PosButton } from '../../ui/kit/controls/pos-button';
import { useDoubleTapShield } from '../../ui/kit/double-tap-shield';
import { PosText } from '../../ui/kit/text/pos-text';
import { spacing } from '../../ui/kit/theme';
import { jobAnswer, type JobAnswerName } from './job-answers';
import type { UnsettledJob } from './unsettled-jobs';

export interface UnsettledJobListProps {
  jobs: readonly UnsettledJob[];
  /** Why this operator can't decide about fiscal documents. */
  documentReason: string | null;
  /** What came of the last answer. */
  outcome: string | null;
  onAnswer(answer: JobAnswerName, jobId: string): void;
}

export function UnsettledJobList({ jobs, documentReason, outcome, onAnswer }: UnsettledJobListProps) {
  // An answer brings the next job up under the finger.
  const shield = useDoubleTapShield(jobs.map(({ id }) => id).join());
  return (
    <View style={[styles.jobs, shield]}>
      {jobs.map(({ id, title, dishes, problem, answers, isFiscal }) => (
        <View key={id} style={styles.job}>
          <PosText weight="medium">{title}</PosText>
          {dishes !== null && <PosText>{dishes}</PosText>}
          <PosText tone="muted">{problem}</PosText>
          {answers.length > 0 && (
            <View style={styles.answers}>
              {answers.map((name) => (
                <AnswerButton
                  key={name}
                  name={name}
                  offReason={isFiscal ? documentReason : null}
                  onPress={() => onAnswer(name, id)}
                />
              ))}
            </View>
          )}
        </View>
      ))}
      {outcome !== null && <PosText weight="medium">{outcome}</PosText>}
    </View>
  );
}

interface AnswerButtonProps {
  name: JobAnswerName;
  offReason: string | null;
  onPress(): void;
}

function AnswerButton({ name, offReason, onPress }: AnswerButtonProps) {
  const { label, printsAgain, asksMore } = jobAnswer(name);
  const look = printsAgain ? PRINTS_AGAIN : OTHERWISE;
  const closePanel = useCloseAlertPanel();
  function answer(): void {
    if (asksMore) closePanel();
    onPress();
  }
  return <PosButton label={label} {...look} disabledReason={offReason} onPress={answer} />;
}

const PRINTS_AGAIN = { color: 'error' } as const;
const OTHERWISE = { variant: 'outlined', color: 'neutral' } as const;

const styles = StyleSheet.create({
  jobs: { alignSelf: 'stretch', gap: spacing.lg },
  job: { gap: spacing.xs },
  answers: { flexDirection: 'row', flexWrap: 'wrap', gap: spacing.sm, marginTop: spacing.xs },
});
