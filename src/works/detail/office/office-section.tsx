import type { ReactNode } from 'react';
import { joined } from '../../../domain/joined';
import type { OnSectionLayout } from './section-kit/section-card';
import type { SectionKey } from './section-order';
import { ChecklistSection } from './sections/checklist/checklist-section';
import { CronologiaSection } from './sections/history/cronologia-section';
import { ClienteSection } from './sections/plan/cliente-section';
import { ContattiSection } from './sections/plan/contatti-section';
import { ContrattoSection } from './sections/plan/contratto-section';
import { DoveSection } from './sections/plan/dove-section';
import { LavoroSection } from './sections/plan/lavoro-section';
import { PrioritaSection } from './sections/plan/priorita-section';
import { QuandoSection } from './sections/plan/quando-section';
import { RapportoSection } from './sections/report/rapporto-section';
import { unbilledText, withoutHoursText } from './sections/history/history-texts';
import { ServiziSection } from './sections/services/servizi-section';
import { ChiSection } from './sections/tasks/chi-section';
import { TaskLavoroSection } from './sections/tasks/task-lavoro-section';
import { TaskQuandoSection } from './sections/tasks/task-quando-section';
import type { OfficePage } from './use-office-page';

type DrawSection = (page: OfficePage, onLayout: OnSectionLayout) => ReactNode;

const SECTIONS: Record<SectionKey, DrawSection> = {
  cliente({ facts: { customer, caps }, writes, dialogs }, onLayout) {
    const promote = () => dialogs.open({ kind: 'customer' });
    return (
      <ClienteSection
        customer={customer}
        onPromote={customer?.lite && caps.customerPromote ? promote : undefined}
        onNotice={writes.setNotice}
        onLayout={onLayout}
      />
    );
  },

  dove: ({ work, facts, writes, edits }, onLayout) => (
    <DoveSection
      work={work}
      addresses={facts.customer?.addresses ?? []}
      edit={edits.editOf('dove', facts.mayEdit.dove)}
      onNotice={writes.setNotice}
      onLayout={onLayout}
    />
  ),

  contatti: ({ work, writes }, onLayout) => (
    <ContattiSection contacts={work.contacts} onNotice={writes.setNotice} onLayout={onLayout} />
  ),

  quando({ work, timeZone, facts, edits }, onLayout) {
    const given = { work, timeZone, edit: edits.editOf('quando', facts.mayEdit.quando), onLayout };
    return facts.isTask ? <TaskQuandoSection {...given} /> : <QuandoSection {...given} />;
  },

  chi: ({ work, facts, edits }, onLayout) => (
    <ChiSection
      work={work}
      self={!facts.isTask && !facts.caps.priority}
      edit={edits.editOf('chi', facts.mayEdit.chi)}
      onLayout={onLayout}
    />
  ),

  contratto: ({ work }, onLayout) => <ContrattoSection work={work} onLayout={onLayout} />,

  priorita: ({ work, tagNames }, onLayout) => <PrioritaSection work={work} tagNames={tagNames} onLayout={onLayout} />,

  lavoro({ work, facts, edits }, onLayout) {
    const given = { work, edit: edits.editOf('lavoro', facts.mayEdit.lavoro), onLayout };
    if (facts.isTask) return <TaskLavoroSection {...given} />;
    return <LavoroSection {...given} access={facts.access.lavoro} />;
  },

  checklist: ({ facts, writes, checklist, setAnswersUnsaved, setAnswersProblem }, onLayout) => (
    <ChecklistSection
      handle={checklist}
      fields={facts.questions}
      access={facts.answers}
      busy={writes.busy}
      onSave={writes.saveAnswers}
      onDirty={setAnswersUnsaved}
      onProblem={setAnswersProblem}
      onLayout={onLayout}
    />
  ),

  servizi: ({ work, facts, writes, dialogs }, onLayout) => (
    <ServiziSection
      lines={work.lines}
      unbilled={joined('\n', unbilledText(work), withoutHoursText(work)) || null}
      canEdit={facts.mayEditLines}
      canSeePrices={facts.caps.prices}
      busy={writes.busy}
      onAdd={() => dialogs.open({ kind: 'addLine' })}
      onEdit={(line) => dialogs.open({ kind: 'editLine', line })}
      onSplit={(lineId) => void writes.split(lineId)}
      onLayout={onLayout}
    />
  ),

  cronologia: ({ work, timeZone, now, facts, writes, dialogs, ...page }, onLayout) => (
    <CronologiaSection
      work={work}
      names={page.staffNames}
      timeZone={timeZone}
      now={now}
      canRecord={facts.plan.canRecord}
      canEditHours={facts.caps.hours && !facts.isCanceled}
      canNote={facts.caps.notes && !facts.isCanceled}
      busy={writes.busy}
      isWriting={page.isWritingNote}
      onWriting={page.setWritingNote}
      onTyped={page.setNoteTyped}
      onRecord={() => dialogs.open({ kind: 'record', markDone: false })}
      onEditHours={(segment) => dialogs.open({ kind: 'hours', segment })}
      onAddNote={writes.addNote}
      onLayout={onLayout}
    />
  ),

  rapporto: ({ work, facts, writes }, onLayout) => (
    <RapportoSection
      work={work}
      canSend={facts.caps.reportSend && !facts.isCanceled}
      queued={writes.isQueued}
      busy={writes.busy}
      onSend={() => void writes.sendReport()}
      onLayout={onLayout}
    />
  ),
};

interface OfficeSectionProps {
  name: SectionKey;
  page: OfficePage;
  onLayout: OnSectionLayout;
}

export const OfficeSection = ({ name, page, onLayout }: OfficeSectionProps) => SECTIONS[name](page, onLayout);
