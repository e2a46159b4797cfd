import type { RemoteWork } from '../../../../../api/operations/works/works';
import type { DayTimeWindow } from '../../../../../domain/works/times/day-time';
import { houseNow } from '../../../../../store/server-clock';
import { PosText } from '../../../../../ui/kit/text/pos-text';
import { DateTimeField } from '../../../../planning/form/when/date-time-field';
import { EditFooter } from '../../section-kit/edit-footer';
import { SectionCard, type OnSectionLayout } from '../../section-kit/section-card';
import type { SectionEdit } from '../../section-kit/section-edit';
import { whenLines } from '../../section-kit/section-texts';
import { useSectionEditor } from './use-section-editor';
import { moveStart, openingWindow, plannedTimes, quandoDirty, quandoPatch } from './work-patches';

interface QuandoEditorProps {
  work: Pick<RemoteWork, 'plannedStartAt' | 'plannedEndAt'>;
  timeZone: string;
  edit: SectionEdit;
}

export const QuandoSection = ({ onLayout, ...editor }: QuandoEditorProps & { onLayout: OnSectionLayout }) => (
  <SectionCard
    title="Quando"
    onLayout={onLayout}
    onEdit={editor.edit.onStart}
    editor={editor.edit.editing && <QuandoEditor {...editor} />}
  >
    <WhenLines {...editor} />
  </SectionCard>
);

export function WhenLines({ work, timeZone }: Omit<QuandoEditorProps, 'edit'>) {
  const { day, range } = whenLines(work, timeZone);
  return (
    <>
      <PosText weight="bold">{day}</PosText>
      {range !== null && <PosText>{range}</PosText>}
    </>
  );
}

function QuandoEditor({ work, timeZone, edit }: QuandoEditorProps) {
  const { draft, change, footer } = useSectionEditor({
    edit,
    open() {
      const from = plannedTimes(work, timeZone);
      return { from, draft: openingWindow(from, houseNow(), timeZone) };
    },
    isDirty: quandoDirty,
    patchOf: (_from, window) => quandoPatch(window, timeZone),
  });
  return (
    <>
      <WindowFields window={draft} onChange={change} />
      <PosText variant="caption" tone="muted">
        Proposta: 2 ore dopo l&apos;inizio
      </PosText>
      <EditFooter {...footer} />
    </>
  );
}

interface WindowFieldsProps {
  window: DayTimeWindow;
  onChange: (changes: Partial<DayTimeWindow>) => void;
}

export const WindowFields = ({ window, onChange }: WindowFieldsProps) => (
  <>
    <DateTimeField
      label="Inizio pianificato"
      value={window.start}
      onChange={(start) => onChange(moveStart(window, start))}
    />
    <DateTimeField label="Fine pianificata" value={window.end} onChange={(end) => onChange({ end })} />
  </>
);
