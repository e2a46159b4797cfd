import { StyleSheet, View } from 'react-native';
import { PosButton } from '../../ui/kit/controls/pos-button';
import { useDoubleTapShield } from '../../ui/kit/double-tap-shield';
import { PosText } from '../../ui/kit/text/pos-text';
import { spacing } from '../../ui/kit/theme';
import type { UnsettledJob } from './unsettled-jobs';

/** "markCompleted": nothing more is to come out. */
export type UnsettledJobAnswer = 'markQueued' | 'markCompleted' | 'reprintWithoutLottery';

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

const LABELS: Record<UnsettledJob['state'], Partial<Record<UnsettledJobAnswer, string>>> = {
  waiting: {},
  doubtful: { markQueued: 'No, ristampa', markCompleted: 'Sì, è uscito' },
  failed: { markQueued: 'Ristampa', reprintWithoutLottery: 'Ristampa senza codice', markCompleted: 'Non serve più' },
};

interface AnswersProps {
  job: UnsettledJob;
  offReason: string | null;
  onAnswer(answer: UnsettledJobAnswer): void;
}

function Answers({ job: { state, isFiscal, isLotteryRefused }, offReason, onAnswer }: AnswersProps) {
  const fits: Record<UnsettledJobAnswer, boolean> = {
    markQueued: true,
    reprintWithoutLottery: isLotteryRefused,
    // Whoever has paid is owed a receipt, whatever became of it so far.
    markCompleted: !isFiscal || state === 'doubtful',
  };
  const answers = (Object.keys(LABELS[state]) as UnsettledJobAnswer[]).filter((answer) => fits[answer]);
  if (answers.length === 0) return null;
  return (
    <View style={styles.answers}>
      {answers.map((answer) => (
        <PosButton
          key={answer}
          label={LABELS[state][answer]!}
          {...(answer === 'markQueued' ? PRINTS_AGAIN : OTHERWISE)}
          disabledReason={offReason}
          onPress={() => onAnswer(answer)}
        />
      ))}
    </View>
  );
}

const PRINTS_AGAIN = { color: 'error' } as const;
const OTHERWISE = { variant: 'outlined', color: 'neutral' } as const;

const styles = StyleSheet.create({
  jobs: { alignSelf: 'stretch', gap: spacing.lg },
  job: { gap: spacing.xs },
  answers: { flexDirection: 'row', flexWrap: 'wrap', gap: spacing.sm, marginTop: spacing.xs },
});
