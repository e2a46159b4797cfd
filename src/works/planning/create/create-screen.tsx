import { StyleSheet, View } from 'react-native';
import type { ComponentType } from 'react';
import { useDoubleTapShield } from '../../../ui/kit/double-tap-shield';
import { FormScroll } from '../../../ui/kit/forms/form-scroll';
import { spacing } from '../../../ui/kit/theme';
import { usePosNavigation } from '../../../ui/navigation/use-pos-navigation';
import { PageFooter } from '../../../ui/pages/page-footer';
import { UnsavedGuard } from '../form/page/unsaved-guard';
import { problemOf } from '../form/problem-of';
import type { CreateStep } from './model/steps';
import { SummaryPage } from './pages/summary-page';
import { WhatPage } from './pages/what-page';
import { WhenPage } from './pages/when-page';
import { WherePage } from './pages/where-page';
import { WhoPage } from './pages/who-page';
import { StepBadges } from './step-badges';
import { useCreateWizard, type CreateWizard, type NewWork } from './use-create-wizard';
import { WizardDialogs } from './wizard-dialogs';

const PAGES: Record<CreateStep, ComponentType<{ wizard: CreateWizard }>> = {
  who: WhoPage,
  where: WherePage,
  what: WhatPage,
  when: WhenPage,
  summary: SummaryPage,
};

/** Plans an intervention or a task, one question at a time. */
export function CreateScreen(work: NewWork) {
  const wizard = useCreateWizard(work);
  const Page = PAGES[wizard.step];
  // Where "Avanti" was, the last step creates the work.
  const shield = useDoubleTapShield(wizard.step);
  return (
    <View style={[styles.screen, shield]}>
      <StepBadges steps={wizard.steps} step={wizard.step} />
      <FormScroll
        // Each page is read from its top.
        key={wizard.step}
        problem={wizard.problem}
        follow
        clearance={spacing.lg}
        keyboardShouldPersistTaps="handled"
        style={styles.scroll}
        contentContainerStyle={[styles.column, styles.page]}
      >
        <Page wizard={wizard} />
      </FormScroll>
      <Footer wizard={wizard} />
      <WizardDialogs wizard={wizard} />
      <UnsavedGuard unsaved={wizard.unsaved} text="Quello che hai scritto non è ancora salvato. Uscendo lo perdi." />
    </View>
  );
}

function Footer({ wizard }: { wizard: CreateWizard }) {
  const navigation = usePosNavigation();
  const { steps, step, problem } = wizard;
  return (
    <PageFooter
      problem={problemOf(problem?.text, wizard.error, 'nell’elenco')}
      actions={[
        step === steps[0]
          ? { label: 'Annulla', onPress: () => navigation.goBack() }
          : { label: 'Indietro', onPress: wizard.goBack },
        step === 'summary'
          ? {
              isMain: true,
              label: wizard.createLabel,
              disabledReason: wizard.createBlocked,
              onPress: () => void wizard.create(),
            }
          : { isMain: true, label: 'Avanti', onPress: wizard.goOn },
      ]}
      columnDp={COLUMN_DP}
    />
  );
}

const COLUMN_DP = 640;

const styles = StyleSheet.create({
  screen: { flex: 1 },
  scroll: { flex: 1 },
  column: { width: '100%', maxWidth: COLUMN_DP, alignSelf: 'center', gap: spacing.md },
  page: { padding: spacing.md },
});
