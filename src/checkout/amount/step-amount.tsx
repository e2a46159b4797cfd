import { useState, type ComponentType } from 'react';
import { StyleSheet, View } from 'react-native';
import { formatCents } from '../../domain/money/cents';
import { SELECTABLE_PAYMENT_MODES, type PaymentMode } from '../../domain/payments/payment-vocabulary';
import { PAYMENT_MODE_LABELS } from '../../orders/payment-texts';
import { PosButton } from '../../ui/kit/controls/pos-button';
import { useIsLow, useIsPhone, useIsWide } from '../../ui/kit/screen-class';
import { PosDialog } from '../../ui/kit/surfaces/pos-dialog';
import { PosText } from '../../ui/kit/text/pos-text';
import { fontSize, line, spacing } from '../../ui/kit/theme';
import { ChoiceTiles } from '../dialog/choice-tiles';
import {
  defaultSplitParts,
  dishPicksOnEnter,
  modeChangeConfirmation,
  modeUnavailableReason,
} from '../rules/amount-modes';
import type { AmountValues } from '../rules/checkout-opening';
import type { AmountStepProps, StepAmountProps } from './amount-step';
import { DishPicker } from './dish-picker';
import { EqualSplitPanel } from './equal-split-panel';
import { TypedAmount } from './typed-amount';

const DETAILS: Record<PaymentMode, ComponentType<StepAmountProps> | null> = {
  full: null,
  custom: TypedAmount,
  equal_split: EqualSplitPanel,
  items: DishPicker,
};

/** How much of the bill is paid now. */
export function StepAmount(step: StepAmountProps) {
  const { bill, values } = step.view;
  const isPhone = useIsPhone();
  const isLow = useIsLow();
  // On its side, a phone has no height for a row of modes.
  const wide = useIsWide() || isLow;
  // Nor is there room on a phone for the amount both here and where it is typed.
  const isTyped = (isPhone || isLow) && values.mode === 'custom';
  const [explained, explain] = useState<string | null>(null);
  const [asked, ask] = useState<PaymentMode | null>(null);
  const Detail = DETAILS[values.mode];

  const enter = (mode: PaymentMode) => step.onEdit((stored) => ({ mode, ...startOf(mode, stored, step.view) }));
  const choose = (mode: PaymentMode) => {
    if (modeChangeConfirmation(values.mode, mode, bill.equalSplit)) ask(mode);
    else enter(mode);
  };
  return (
    <View style={wide ? styles.columns : styles.stack}>
      <View style={wide && styles.modes}>
        <ChoiceTiles
          choices={SELECTABLE_PAYMENT_MODES.map((id) => ({
            id,
            label: PAYMENT_MODE_LABELS[id],
            offReason: modeUnavailableReason(id, bill),
          }))}
          value={values.mode}
          onChoose={choose}
          explained={explained}
          onExplain={explain}
          style={wide && styles.column}
        />
      </View>
      <View style={[styles.detail, wide && styles.wideDetail]}>
        {values.mode !== 'equal_split' && !isTyped && <Header view={step.view} wide={wide} />}
        {Detail && <Detail {...step} />}
      </View>
      <ModeQuestion
        question={asked && modeChangeConfirmation(values.mode, asked, bill.equalSplit)}
        onDismiss={() => ask(null)}
        onContinue={() => {
          enter(asked!);
          ask(null);
        }}
      />
    </View>
  );
}

/** What a mode starts from, unless something was chosen in it before. */
function startOf(mode: PaymentMode, stored: AmountValues, { bill }: AmountStepProps['view']): Partial<AmountValues> {
  if (mode === 'items') return { items: dishPicksOnEnter(stored.items, bill.dishes) };
  if (mode !== 'equal_split') return {};
  return {
    splitParts: stored.splitParts || String(defaultSplitParts(bill.people)),
    partsCovered: stored.partsCovered || '1',
  };
}

function Header({ view: { amountCents, bill }, wide }: Pick<AmountStepProps, 'view'> & { wide: boolean }) {
  return (
    <View style={wide ? styles.wideHeader : undefined}>
      <View>
        <PosText variant="caption">Il cliente pagherà</PosText>
        <PosText weight="bold" accessibilityLiveRegion="polite" style={styles.figure}>
          {formatCents(amountCents)}
        </PosText>
      </View>
      <PosText variant="caption" tone="muted" style={[styles.due, wide && styles.wideDue]}>
        {`Totale ${formatCents(bill.totalCents)}\nresta da incassare ${formatCents(bill.remainingCents)}`}
      </PosText>
    </View>
  );
}

interface ModeQuestionProps {
  question: { title: string; message: string } | null;
  onDismiss(): void;
  onContinue(): void;
}

function ModeQuestion({ question, onDismiss, onContinue }: ModeQuestionProps) {
  return (
    <PosDialog
      visible={question !== null}
      title={question?.title ?? ''}
      text={question?.message}
      onDismiss={onDismiss}
      cancel={<PosButton label="Annulla" variant="outlined" color="neutral" onPress={onDismiss} />}
      actions={<PosButton label="Continua" onPress={onContinue} />}
    />
  );
}

const styles = StyleSheet.create({
  stack: { gap: spacing.md },
  columns: { flexDirection: 'row', gap: spacing.lg },
  modes: { width: 200 },
  column: { flexDirection: 'column', flexWrap: 'nowrap' },
  detail: { gap: spacing.md },
  wideDetail: { flex: 1 },
  wideHeader: { flexDirection: 'row', justifyContent: 'space-between', alignItems: 'flex-end', gap: spacing.md },
  figure: { fontSize: fontSize.hero, lineHeight: line(fontSize.hero), fontVariant: ['tabular-nums'] },
  due: { fontVariant: ['tabular-nums'] },
  wideDue: { textAlign: 'right' },
});
