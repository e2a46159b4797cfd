import { Fragment } from 'react';
import { StyleSheet, View } from 'react-native';
import { workStatusPlan, type WorkStatus, type WorkStep } from '../../../../domain/works/work-status';
import { Row } from '../../../../ui/kit/layout/row';
import { Panel } from '../../../../ui/kit/surfaces/panel';
import type { IconName } from '../../../../ui/kit/text/icon-glyphs';
import { PosIcon } from '../../../../ui/kit/text/pos-icon';
import { PosText } from '../../../../ui/kit/text/pos-text';
import { colors, radius, shape, spacing, stroke } from '../../../../ui/kit/theme';
import { StatusLabel } from '../../../status/status-label';

const STEPS: Record<WorkStep['key'], { label: string; icon: IconName }> = {
  to_schedule: { label: 'Da pianificare', icon: 'check' },
  scheduled: { label: 'Pianificato', icon: 'calendar' },
  done: { label: 'Fatto', icon: 'check' },
};

/** Those that are no step of the road themselves. */
const BESIDE_THE_STEPS: readonly WorkStatus[] = ['canceled', 'on_hold', 'in_progress'];

/** Where a work stands between being planned and being done. */
export function StatusSteps({ status, hasDate }: { status: WorkStatus; hasDate: boolean }) {
  const { steps } = workStatusPlan(status, hasDate);
  const hint = 'Con la data diventa Pianificato; senza resta Da pianificare';
  return (
    <Panel style={styles.card}>
      <View style={styles.steps}>
        {steps.map((step, place) => (
          <Fragment key={step.key}>
            {place > 0 && <View style={[styles.line, step.reached && styles.lineReached]} />}
            <Step step={step} />
          </Fragment>
        ))}
      </View>
      <Row center>
        <PosText variant="caption" tone="muted" style={styles.hint}>
          {status === 'to_schedule' ? hint : ' '}
        </PosText>
        {BESIDE_THE_STEPS.includes(status) ? (
          <StatusLabel status={status} />
        ) : (
          <View style={styles.optional}>
            <PosText variant="caption" tone="muted">
              In corso · facoltativo
            </PosText>
          </View>
        )}
      </Row>
    </Panel>
  );
}

function Step({ step: { key, current, reached } }: { step: WorkStep }) {
  const { label, icon } = STEPS[key];
  return (
    <View style={styles.step} accessible accessibilityLabel={label} accessibilityState={{ selected: current }}>
      <View style={styles.dotPlace}>
        <View style={[styles.dot, reached && styles.dotReached, current && styles.dotCurrent]}>
          <PosIcon name={icon} size="caption" tone={reached ? 'onAccent' : 'disabled'} />
        </View>
      </View>
      <PosText
        variant="caption"
        maxFontSizeMultiplier={1.2}
        style={styles.label}
        weight={current ? 'bold' : 'regular'}
        tone={current ? 'primary' : 'muted'}
      >
        {label}
      </PosText>
    </View>
  );
}

const STEP_DP = 96;
const DOT_DP = 26;
const CURRENT_DOT_DP = 32;

const styles = StyleSheet.create({
  card: { gap: spacing.sm, borderRadius: shape.card, borderColor: colors.hairline },
  steps: { flexDirection: 'row', justifyContent: 'center' },
  // From dot to dot, behind them.
  line: {
    flex: 1,
    height: 2,
    marginTop: CURRENT_DOT_DP / 2 - 1,
    marginHorizontal: (DOT_DP - STEP_DP) / 2,
    backgroundColor: colors.border,
  },
  lineReached: { backgroundColor: colors.ink },
  step: { width: STEP_DP, alignItems: 'center', gap: spacing.xs, zIndex: 1 },
  label: { textAlign: 'center' },
  dotPlace: { height: CURRENT_DOT_DP, justifyContent: 'center' },
  dot: {
    width: DOT_DP,
    height: DOT_DP,
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: stroke.thick,
    borderColor: colors.border,
    borderRadius: radius.full,
    backgroundColor: colors.surface,
  },
  dotReached: { borderColor: colors.ink, backgroundColor: colors.ink },
  dotCurrent: {
    width: CURRENT_DOT_DP,
    height: CURRENT_DOT_DP,
    borderColor: colors.primary,
    backgroundColor: colors.primary,
  },
  hint: { flex: 1 },
  optional: {
    paddingHorizontal: spacing.sm,
    paddingVertical: spacing.xs / 2,
    borderWidth: stroke.thin,
    borderStyle: 'dashed',
    borderColor: colors.border,
    borderRadius: radius.sm,
  },
});
