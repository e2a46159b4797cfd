import { useState } from 'react';
import { StyleSheet } from 'react-native';
import { SafeAreaView } from 'react-native-safe-area-context';
import type { WorkCustomerItem } from '../../../api/operations/works/work-customers';
import { PosIconButton } from '../../../ui/kit/controls/pos-icon-button';
import { PosModal } from '../../../ui/kit/surfaces/pos-modal';
import { PosText } from '../../../ui/kit/text/pos-text';
import { colors, spacing } from '../../../ui/kit/theme';
import { useTill } from '../../../ui/navigation/till';
import { StepFrame } from '../../compile/step-frame';
import { useWorkMutations } from '../../data/online/use-mutations';
import { ErrorBanner } from '../../planning/form/error-banner';
import { useWriter } from '../../planning/form/use-writer';
import {
  customerStepProblem,
  customerSteps,
  firstCustomerProblem,
  initialCustomerDraft,
  type CustomerDraft,
  type CustomerStep,
} from './customer-steps';
import { customerPromoteInput } from './promote-input';
import { CUSTOMER_STEP_LABEL, CUSTOMER_TYPE_LABEL, STEP_BODY, stepTitle } from './step-body';

interface CustomerStepperProps {
  customer: WorkCustomerItem;
  /** Saved as the office does it, and not as a technician. */
  office: boolean;
  /** Also called when the stepper was closed before the answer came. */
  onPromoted: () => void;
  onClose: () => void;
}

/** Asks for all that an invoice needs of a customer who was written down on site. */
export const CustomerStepper = (props: CustomerStepperProps) => (
  <PosModal visible accessibilityLabel={TITLE} animationType="slide" onRequestClose={props.onClose}>
    <SafeAreaView edges={['top', 'left', 'right']} style={styles.head}>
      <PosIconButton icon="x" label="Chiudi" onPress={props.onClose} />
      <PosText accessibilityRole="header" weight="medium" style={styles.title}>
        {TITLE}
      </PosText>
    </SafeAreaView>
    <Steps key={props.customer.id} {...props} />
  </PosModal>
);

const TITLE = 'Completa il cliente';

function Steps({ customer, office, onPromoted }: CustomerStepperProps) {
  const { promoteCustomer } = useWorkMutations(useTill().locationId, office);
  const { busy, error, run } = useWriter();
  // The customers may be read again meanwhile; the steps stay as they are.
  const [seed] = useState(customer);
  const [draft, setDraft] = useState(() => initialCustomerDraft(seed));
  const [wanted, setStep] = useState<CustomerStep>('type');
  const [problem, setProblem] = useState<string | null>(null);

  const { type } = draft;
  const steps = customerSteps(type, seed);
  const place = Math.max(steps.indexOf(wanted), 0);
  const step = steps[place]!;
  const isLast = type !== null && place === steps.length - 1;

  function goTo(next: CustomerStep | undefined, why: string | null = null): void {
    setProblem(why);
    if (next) setStep(next);
  }

  function change(changes: Partial<CustomerDraft>): void {
    setProblem(null);
    setDraft((before) => ({ ...before, ...changes }));
  }

  async function save(): Promise<void> {
    const blocked = firstCustomerProblem(steps, draft);
    goTo(blocked?.step, blocked?.problem);
    const input = blocked ? null : customerPromoteInput(customer.id, draft, seed);
    if (input && (await run(() => promoteCustomer(input))).ok) onPromoted();
  }

  function goOn(): void {
    const why = customerStepProblem(step, draft);
    if (why) setProblem(why);
    else if (isLast) void save();
    else goTo(steps[place + 1]);
  }

  const Body = STEP_BODY[step];
  const about = type ? CUSTOMER_TYPE_LABEL[type].title : 'per chiudere il cliente deve essere completo';
  return (
    <StepFrame
      stepNumber={place + 1}
      stepCount={customerSteps(type ?? 'company', seed).length}
      title={stepTitle(step, type)}
      subtitle={`${seed.displayName} · ${about}`}
      onBack={place > 0 ? () => goTo(steps[place - 1]) : null}
      onNext={goOn}
      nextLabel={isLast ? 'Salva' : 'Avanti'}
      nextDisabledReason={busy ? 'Sto salvando…' : null}
    >
      <PosText variant="caption" tone="muted">
        {CUSTOMER_STEP_LABEL[step]}
      </PosText>
      <Body draft={draft} onChange={change} />
      {problem && (
        <PosText accessibilityRole="alert" tone="danger">
          {problem}
        </PosText>
      )}
      <ErrorBanner error={error} />
    </StepFrame>
  );
}

const styles = StyleSheet.create({
  head: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.xs,
    paddingHorizontal: spacing.xs,
    backgroundColor: colors.background,
  },
  title: { flex: 1 },
});
