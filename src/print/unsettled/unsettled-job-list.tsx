import { StyleSheet } from 'react-native';
import { useCloseAlertPanel } from '../../ui/alerts/close-alert-panel';
import { PosButton } from '../../ui/kit/controls/pos-button';
import { useDoubleTapShield } from '../../ui/kit/double-tap-shield';
import { Row } from '../../ui/kit/layout/row';
import { Stack } from '../../ui/kit/layout/stack';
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
    <Stack gap="lg" style={[styles.jobs, shield]}>
      {jobs.map(({ id, title, dishes, problem, answers, isFiscal }) => (
        <Stack key={id} gap="xs">
          <PosText weight="medium">{title}</PosText>
          {dishes !== null && <PosText>{dishes}</PosText>}
          <PosText tone="muted">{problem}</PosText>
          {answers.length > 0 && (
            <Row wrap style={styles.answers}>
              {answers.map((name) => (
                <AnswerButton
                  key={name}
                  name={name}
                  offReason={isFiscal ? documentReason : null}
                  onPress={() => onAnswer(name, id)}
                />
              ))}
            </Row>
          )}
        </Stack>
      ))}
      {outcome !== null && <PosText weight="medium">{outcome}</PosText>}
    </Stack>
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
  jobs: { alignSelf: 'stretch' },
  answers: { marginTop: spacing.xs },
});
