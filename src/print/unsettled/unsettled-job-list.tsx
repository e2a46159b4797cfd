import { StyleSheet, View } from 'react-native';
import { PosButton } from '../../ui/kit/controls/pos-button';
import { useDoubleTapShield } from '../../ui/kit/double-tap-shield';
import { PosText } from '../../ui/kit/text/pos-text';
import { spacing } from '../../ui/kit/theme';
import type { UnsettledJob } from './unsettled-jobs';

/** "markCompleted": nothing more is to come out. */
export type UnsettledJobAnswer = 'markQueued' | 'markCompleted';

export interface UnsettledJobListProps {
  jobs: readonly UnsettledJob[];
  /** Why this operator can't decide about fiscal documents. */
  documentReason: string | null;
  onAnswer(answer: UnsettledJobAnswer, jobId: string): void;
}

export function UnsettledJobList({ jobs, documentReason, onAnswer }: UnsettledJobListProps) {
  // An answer brings the next job up under the finger.
  const shield = useDoubleTapShield(jobs.map(({ id }) => id).join());
  return (
    <View style={[styles.jobs, shield]}>
      {jobs.map((job) => (
        <View key={job.id} style={styles.job}>
          <PosText weight="medium">{job.title}</PosText>
          {job.dishes !== null && <PosText>{job.dishes}</PosText>}
          <PosText tone="muted">{job.problem}</PosText>
          <Answers
            job={job}
            offReason={job.isFiscal ? documentReason : null}
            onAnswer={(answer) => onAnswer(answer, job.id)}
          />
        </View>
      ))}
    </View>
  );
}

const LABELS: Record<UnsettledJob['state'], Record<UnsettledJobAnswer, string> | null> = {
  waiting: null,
  doubtful: { markQueued: 'No, ristampa', markCompleted: 'Sì, è uscito' },
  failed: { markQueued: 'Ristampa', markCompleted: 'Non serve più' },
};

interface AnswersProps {
  job: UnsettledJob;
  offReason: string | null;
  onAnswer(answer: UnsettledJobAnswer): void;
}

function Answers({ job: { state, isFiscal }, offReason, onAnswer }: AnswersProps) {
  const labels = LABELS[state];
  if (!labels) return null;
  // Whoever has paid is owed a receipt, whatever became of it so far.
  const canClose = !isFiscal || state === 'doubtful';
  return (
    <View style={styles.answers}>
      <PosButton
        label={labels.markQueued}
        color="error"
        disabledReason={offReason}
        onPress={() => onAnswer('markQueued')}
      />
      {canClose && (
        <PosButton
          label={labels.markCompleted}
          variant="outlined"
          color="neutral"
          disabledReason={offReason}
          onPress={() => onAnswer('markCompleted')}
        />
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  jobs: { alignSelf: 'stretch', gap: spacing.lg },
  job: { gap: spacing.xs },
  answers: { flexDirection: 'row', flexWrap: 'wrap', gap: spacing.sm, marginTop: spacing.xs },
});
