import { Fragment, useEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import { FormScroll } from '../../../ui/kit/forms/form-scroll';
import { useIsWide } from '../../../ui/kit/screen-class';
import { spacing } from '../../../ui/kit/theme';
import { setBarContext, usePosNavigation } from '../../../ui/navigation/use-pos-navigation';
import { UnsavedGuard } from '../../planning/form/page/unsaved-guard';
import { jumpsFor } from '../actions/jumps';
import { openMaps } from '../contact-links';
import { FiveW } from './header/five-w';
import { StatusSteps } from './header/status-steps';
import { JumpStrip } from './jump-strip';
import { useCompletedCustomer } from '../use-completed-customer';
import { useHold } from '../use-hold';
import { OfficeDialogs } from './office-dialogs';
import { OfficeFooter } from './office-footer';
import { OfficeSection } from './office-section';
import type { ShownWork } from './office-view';
import { sectionColumns, type EditedSection } from './section-order';
import { useOfficePage, type OfficePage } from './use-office-page';

const EDITED: Record<EditedSection, string> = { lavoro: 'Lavoro', quando: 'Quando', dove: 'Dove', chi: 'Chi' };

/** The page of a work that was read. */
export function OfficeWork(shown: ShownWork) {
  const { work, timeZone, onHold } = shown;
  const page = useOfficePage(shown);
  const { facts, writes, edits, dialogs, isHeld } = page;
  const { scroll, placed, jumpTo } = page.jumps;
  const isWide = useIsWide();
  const kind = { isTask: facts.isTask, hasChecklist: facts.questions.length > 0 };
  const columns = sectionColumns(kind);

  const navigation = usePosNavigation();
  const title = work.number === null ? null : `${facts.isTask ? 'Mansione' : 'Intervento'} #${work.number}`;
  const context = shown.caps.readTasks && !shown.caps.readInterventions ? 'Mansionario' : 'Interventi';
  useEffect(() => {
    if (title) setBarContext(navigation, title, context);
  }, [navigation, title, context]);

  useHold(onHold, isHeld);
  useCompletedCustomer(facts.customer?.lite ?? false, shown.onCustomersChanged);

  const column = (name: 'side' | 'main') => (
    <View onLayout={placed(name, 'columns')} style={[styles.column, isWide && styles[name]]}>
      {columns[name].map((key) => (
        <Fragment key={key}>
          <OfficeSection name={key} page={page} onLayout={placed(key, name)} />
        </Fragment>
      ))}
    </View>
  );

  return (
    <>
      <JumpStrip jumps={jumpsFor(kind)} onJump={jumpTo} />
      <FormScroll
        ref={scroll}
        follow
        clearance={spacing.lg}
        keyboardShouldPersistTaps="handled"
        style={styles.fill}
        contentContainerStyle={styles.content}
      >
        <StatusSteps status={work.status} hasDate={facts.hasDate} />
        <FiveW
          work={work}
          customerName={facts.customer?.displayName ?? null}
          timeZone={timeZone}
          wide={isWide}
          isTask={facts.isTask}
          onNavigate={(address) => openMaps(address, writes.setNotice)}
        />
        {/* The same two columns at any width: an editor that is open when the tablet is turned keeps what was typed. */}
        <View onLayout={placed('columns')} style={[styles.columns, isWide && styles.sideBySide]}>
          {column('side')}
          {column('main')}
        </View>
      </FormScroll>
      <OfficeFooter
        workId={work.id}
        facts={facts}
        writes={writes}
        problem={page.answersProblem}
        isEditing={edits.openSection !== null}
        onRecord={() => dialogs.open({ kind: 'record', markDone: false })}
        onPrimary={page.onPrimary}
        onMore={() => dialogs.open({ kind: 'more' })}
      />
      <OfficeDialogs page={page} />
      <UnsavedGuard unsaved={edits.isUnsaved || page.hasUnsavedAnswers || page.hasUnsavedNote} text={lossText(page)} />
    </>
  );
}

function lossText({ edits: { isUnsaved, openSection }, hasUnsavedAnswers }: OfficePage): string {
  if (!isUnsaved && !hasUnsavedAnswers) return 'La nota che stavi scrivendo andrà persa.';
  return openSection
    ? `Le modifiche a «${EDITED[openSection]}» andranno perse.`
    : 'Le risposte della checklist non ancora salvate andranno perse.';
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  content: { gap: spacing.md, padding: spacing.md },
  columns: { gap: spacing.md },
  // The main column stands to the left, though the side one comes first on a phone.
  sideBySide: { flexDirection: 'row-reverse', alignItems: 'flex-start' },
  column: { gap: spacing.md },
  side: { flex: 1 },
  main: { flex: 2 },
});
