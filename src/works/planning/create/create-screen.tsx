import { StyleSheet, View } from 'react-native';
import type { ComponentType } from 'react';
import { PosButton } from '../../../ui/kit/controls/pos-button';
import { useDoubleTapShield } from '../../../ui/kit/double-tap-shield';
import { FormScroll } from '../../../ui/kit/forms/form-scroll';
import { useIsLow } from '../../../ui/kit/screen-class';
import { PosText } from '../../../ui/kit/text/pos-text';
import { colors, spacing, stroke } from '../../../ui/kit/theme';
import { usePosNavigation } from '../../../ui/navigation/use-pos-navigation';
import { ErrorBanner } from '../form/error-banner';
import { UnsavedGuard } from '../form/page/unsaved-guard';
import type { CreateStep } from './model/steps';
import { SummaryPage } from './pages/summary-page';
import { WhatPage } from './pages/what-page';
import { WhenPage } from './pages/when-page';
import { WherePage } from './pages/where-page';
import { WhoPage } from './pages/who-page';
import { StepBadges } from './step-badges';
import { useCreateWizard } from './use-create-wizard';
import type { CreateWizard, NewWork } from './use-create-wizard';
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
    <View style={styles.footer}>
      <View style={[styles.column, styles.page, useIsLow() && styles.low]}>
        {problem && (
          <PosText accessibilityRole="alert" tone="danger">
            {problem.text}
          </PosText>
        )}
        <ErrorBanner error={wizard.error} />
        <View style={styles.buttons}>
          {step === steps[0] ? (
            <PosButton label="Annulla" variant="outlined" color="neutral" onPress={() => navigation.goBack()} />
          ) : (
            <PosButton label="Indietro" variant="outlined" color="neutral" onPress={wizard.goBack} />
          )}
          {step === 'summary' ? (
            <PosButton
              label={wizard.createLabel}
              disabledReason={wizard.createBlocked}
              onPress={() => void wizard.create()}
              style={styles.onward}
            />
          ) : (
            <PosButton label="Avanti" onPress={wizard.goOn} style={styles.onward} />
          )}
        </View>
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1 },
  scroll: { flex: 1 },
  column: { width: '100%', maxWidth: 640, alignSelf: 'center', gap: spacing.md },
  page: { padding: spacing.md },
  low: { paddingVertical: spacing.xs },
  footer: {
    borderTopWidth: stroke.thin,
    borderTopColor: colors.hairline,
    backgroundColor: colors.surface,
  },
  buttons: { flexDirection: 'row', justifyContent: 'space-between', gap: spacing.sm },
  onward: { minWidth: 160 },
});
