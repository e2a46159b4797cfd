import { useState, type ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { formatCents } from '../../domain/money/cents';
import { partsWord } from '../../orders/payment-texts';
import { PosButton } from '../../ui/kit/controls/pos-button';
import { Row } from '../../ui/kit/layout/row';
import { Stack } from '../../ui/kit/layout/stack';
import { useIsLow, useIsWide } from '../../ui/kit/screen-class';
import { PosDialog } from '../../ui/kit/surfaces/pos-dialog';
import { PosText } from '../../ui/kit/text/pos-text';
import { colors, fontSize, line, radius, shape, spacing } from '../../ui/kit/theme';
import { MIN_SPLIT_PARTS } from '../rules/amount-modes';
import type { StepAmountProps } from './amount-step';
import { splitCaption, splitPartsOf, stepCovered, stepParts } from './split-parts';
import { StepCounter } from './step-counter';

/** The bill in equal parts, some of which are paid now. */
export function EqualSplitPanel({ view, onEdit, onUnlockSplit }: StepAmountProps) {
  const { bill, values, splitBase, splitLocked, amountCents } = view;
  const { remainingCents } = bill;
  const { paidParts } = splitBase;
  const split = splitPartsOf(values, paidParts);
  const { parts, left, covered } = split;
  const isLow = useIsLow();
  return (
    <View style={[styles.panel, isLow && styles.lowPanel]}>
      <View style={[styles.card, isLow && styles.lowCard]}>
        <PosText variant="caption">Il cliente pagherà</PosText>
        <PosText weight="bold" accessibilityLiveRegion="polite" style={styles.figure}>
          {formatCents(amountCents)}
        </PosText>
        <PosText variant="caption">{splitCaption(split, splitBase, { remainingCents, locked: splitLocked })}</PosText>
      </View>
      <Progress {...bill} amountCents={amountCents} />
      {splitLocked ? (
        <TitledRow
          title="Conto diviso per"
          caption={`Divisione in corso: ${paidParts} ${partsWord(paidParts)} già ${paidWord(paidParts)}`}
        >
          <LockedParts {...{ parts, paidParts, remainingCents, onUnlockSplit }} />
        </TitledRow>
      ) : (
        <TitledRow title="Conto diviso per">
          <StepCounter
            value={parts}
            minusLabel="Una parte in meno"
            minusReason={
              parts > MIN_SPLIT_PARTS ? null : 'Il conto si divide almeno in due parti: per una sola c’è «Tutto».'
            }
            plusLabel="Una parte in più"
            onMinus={() => onEdit((stored) => stepParts(stored, -1, paidParts))}
            onPlus={() => onEdit((stored) => stepParts(stored, 1, paidParts))}
          />
        </TitledRow>
      )}
      <TitledRow title="Il cliente paga per" caption={`di ${left} ${partsWord(left)} ancora da pagare`}>
        <StepCounter
          value={covered}
          minusLabel="Una parte in meno da pagare"
          minusReason={covered > 1 ? null : 'Si paga almeno una parte.'}
          plusLabel="Una parte in più da pagare"
          plusReason={covered < left ? null : `Restano ${left} ${partsWord(left)} da pagare, e sono già tutte scelte.`}
          onMinus={() => onEdit((stored) => stepCovered(stored, -1, left))}
          onPlus={() => onEdit((stored) => stepCovered(stored, 1, left))}
        />
      </TitledRow>
    </View>
  );
}

const paidWord = (parts: number) => (parts === 1 ? 'pagata' : 'pagate');

function TitledRow({ title, caption, children }: { title: string; caption?: string; children: ReactNode }) {
  return (
    <Row center wrap>
      <View style={styles.texts}>
        <PosText weight="medium">{title}</PosText>
        {caption && (
          <PosText variant="caption" tone="muted">
            {caption}
          </PosText>
        )}
      </View>
      {children}
    </Row>
  );
}

interface LockedPartsProps {
  parts: number;
  paidParts: number;
  remainingCents: number;
  onUnlockSplit(): void;
}

function LockedParts({ parts, paidParts, remainingCents, onUnlockSplit }: LockedPartsProps) {
  const [isAsking, ask] = useState(false);
  const paid =
    paidParts === 1 ? 'La parte già pagata resta pagata.' : `Le ${paidParts} parti già pagate restano pagate.`;
  return (
    <Row gap="md" center>
      <PosText variant="title" weight="bold" tone="muted">
        {parts}
      </PosText>
      <PosButton label="Sblocca" leadingIcon="lock" variant="outlined" color="neutral" onPress={() => ask(true)} />
      <PosDialog
        visible={isAsking}
        title="Sblocca la divisione"
        text={`Si ridivide solo quello che resta da pagare, ${formatCents(remainingCents)}. ${paid}`}
        onDismiss={() => ask(false)}
        cancel={<PosButton label="Annulla" variant="outlined" color="neutral" onPress={() => ask(false)} />}
        actions={
          <PosButton
            label="Sblocca"
            onPress={() => {
              ask(false);
              onUnlockSplit();
            }}
          />
        }
      />
    </Row>
  );
}

interface ProgressProps {
  totalCents: number;
  remainingCents: number;
  amountCents: number;
}

/** The bill as a bar: what was paid, what is paid now, and what is left after that. */
function Progress({ totalCents, remainingCents, amountCents }: ProgressProps) {
  const wide = useIsWide();
  const settledCents = Math.max(0, totalCents - remainingCents);
  const restCents = Math.max(0, remainingCents - amountCents);
  return (
    <Stack>
      <View style={styles.bar}>
        <View style={[styles.settled, { flexGrow: settledCents }]} />
        <View style={[styles.now, { flexGrow: amountCents }]} />
        <View style={{ flexGrow: restCents }} />
      </View>
      <View style={styles.legend}>
        <Mark color={styles.settled} text={`Già pagato ${formatCents(settledCents)}`} />
        <Mark color={styles.now} text={`Adesso ${formatCents(amountCents)}`} />
        <PosText variant="caption" tone="muted" style={wide && styles.rest}>
          {`Dopo resta ${formatCents(restCents)} su ${formatCents(totalCents)}`}
        </PosText>
      </View>
    </Stack>
  );
}

function Mark({ color, text }: { color: { backgroundColor: string }; text: string }) {
  return (
    <Row gap="xs" center>
      <View style={[styles.dot, color]} />
      <PosText variant="caption">{text}</PosText>
    </Row>
  );
}

const styles = StyleSheet.create({
  panel: { gap: spacing.md },
  card: { padding: spacing.md, borderRadius: shape.card, backgroundColor: colors.primaryWash },
  // Both counters have to show beside the amount.
  lowPanel: { gap: spacing.sm },
  lowCard: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', columnGap: spacing.md, padding: spacing.sm },
  figure: { fontSize: fontSize.hero, lineHeight: line(fontSize.hero), fontVariant: ['tabular-nums'] },
  bar: {
    flexDirection: 'row',
    height: 8,
    overflow: 'hidden',
    borderRadius: radius.full,
    backgroundColor: colors.hairline,
  },
  settled: { backgroundColor: colors.settled },
  now: { backgroundColor: colors.primary },
  legend: { flexDirection: 'row', flexWrap: 'wrap', columnGap: spacing.md, rowGap: spacing.xs },
  rest: { flex: 1, textAlign: 'right' },
  dot: { width: 8, height: 8, borderRadius: radius.full },
  texts: { flex: 1, minWidth: 120 },
});
