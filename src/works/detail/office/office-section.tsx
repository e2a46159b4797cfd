import type { ReactNode } from 'react';
import type { OnSectionLayout } from './section-kit/section-card';
import type { SectionKey } from './section-order';
import { CronologiaSection } from './sections/history/cronologia-section';
import { RapportoSection } from './sections/report/rapporto-section';
import { ServiziSection } from './sections/services/servizi-section';
import type { OfficePage } from './use-office-page';

type DrawSection = (page: OfficePage, onLayout: OnSectionLayout) => ReactNode;

const SECTIONS: Partial<Record<SectionKey, DrawSection>> = {
  servizi: ({ work, facts, writes, dialogs }, onLayout) => (
    <ServiziSection
      lines={work.lines}
      canEdit={facts.mayEditLines}
      canSeePrices={facts.caps.prices}
      busy={writes.busy}
      onAdd={() => dialogs.open({ kind: 'line', mode: { kind: 'add' } })}
      onEdit={(line) => dialogs.open({ kind: 'line', mode: { kind: 'edit', line } })}
      onSplit={(lineId) => void writes.split(lineId)}
      onLayout={onLayout}
    />
  ),
  cronologia: ({ work, timeZone, now, facts, writes, dialogs, isWritingNote, setWritingNote }, onLayout) => (
    <CronologiaSection
      work={work}
      timeZone={timeZone}
      now={now}
      canRecord={facts.plan.canRecord}
      canEditHours={facts.caps.hours && !facts.isCanceled}
      canNote={facts.caps.notes && !facts.isCanceled}
      busy={writes.busy}
      isWriting={isWritingNote}
      onWriting={setWritingNote}
      onRecord={() => dialogs.open({ kind: 'record', markDone: false })}
      onEditHours={(segmentId) => dialogs.open({ kind: 'hours', segmentId })}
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

export const OfficeSection = ({ name, page, onLayout }: OfficeSectionProps) => SECTIONS[name]?.(page, onLayout);
