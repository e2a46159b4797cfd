import { houseNow } from '../../../../store/server-clock';
import { FormPart } from '../../../../ui/kit/forms/form-scroll';
import { PosText } from '../../../../ui/kit/text/pos-text';
import { RemindField } from '../../form/assign/remind-field';
import { Field } from '../../form/field';
import { Section } from '../../form/section';
import { SelectField } from '../../form/select-field';
import { TextAction } from '../../form/text-action';
import { DateTimeField } from '../../form/when/date-time-field';
import { proposedWindow } from '../../form/when/proposed-window';
import { withStart } from '../model/work-draft';
import { TaskSeriesFields } from '../series/task-series-fields';
import type { CreateWizard } from '../use-create-wizard';
import { StaffField } from './staff-field';

export function WhenPage({ wizard }: { wizard: CreateWizard }) {
  return (
    <Section title="Quando?">
      <FormPart name="end_not_after_start">
        <PlannedWindow wizard={wizard} />
      </FormPart>
      <PosText variant="caption" tone="muted">
        Con la data diventa Pianificato; senza resta Da pianificare.
      </PosText>
      {wizard.planner.isTask ? <OfTask wizard={wizard} /> : <OfIntervention wizard={wizard} />}
    </Section>
  );
}

function PlannedWindow({ wizard: { draft, edit, timeZone, day } }: { wizard: CreateWizard }) {
  const { start, end } = draft;
  if (!start || !end) {
    return (
      <Field label="Inizio pianificato">
        <SelectField
          accessibilityLabel="Inizio pianificato"
          value={null}
          placeholder="Nessuna data"
          onPress={() => edit(proposedWindow(houseNow(), timeZone, day))}
        />
      </Field>
    );
  }
  return (
    <>
      <DateTimeField label="Inizio pianificato" value={start} onChange={(moved) => edit(withStart(draft, moved))} />
      <DateTimeField label="Fine pianificata" value={end} onChange={(moved) => edit({ end: moved })} />
      <TextAction label="Togli la data" onPress={() => edit({ start: null, end: null })} />
    </>
  );
}

function OfTask({ wizard }: { wizard: CreateWizard }) {
  const { planner, draft, edit, series, timeZone } = wizard;
  return (
    <>
      {planner.choosesStaff && <StaffField wizard={wizard} />}
      {!planner.forOffice && <PosText tone="muted">La mansione è assegnata a te.</PosText>}
      <FormPart name="remind_invalid">
        <RemindField value={draft.remind} onChange={(remind) => edit({ remind })} />
      </FormPart>
      {planner.forOffice && (
        <TaskSeriesFields
          draft={draft}
          repeats={draft.repeats}
          onRepeats={(repeats) => edit({ repeats })}
          series={draft.series}
          onSeries={(changed) => edit({ series: changed })}
          taskSeries={series}
          timeZone={timeZone}
        />
      )}
    </>
  );
}

function OfIntervention({ wizard }: { wizard: CreateWizard }) {
  const { choosesCustomer, choosesStaff, forOffice } = wizard.planner;
  if (choosesStaff) return choosesCustomer ? null : <StaffField wizard={wizard} />;
  return forOffice ? null : <PosText tone="muted">Il tecnico sei tu.</PosText>;
}
