import { useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { WORK_STATUS_ORDER } from '../../../src/domain/works/work-status';
import { Screen } from '../../../src/ui/kit/surfaces/screen';
import { spacing } from '../../../src/ui/kit/theme';
import { useStaffMembers } from '../../../src/works/data/online/use-works';
import { assigneesLabel } from '../../../src/works/planning/form/assign/assignees';
import { RemindField } from '../../../src/works/planning/form/assign/remind-field';
import { StaffPickerDialog } from '../../../src/works/planning/form/assign/staff-picker-dialog';
import { ChecklistTemplateField } from '../../../src/works/planning/form/checklist/checklist-template-field';
import { ChoiceDialog } from '../../../src/works/planning/form/choice/choice-dialog';
import { provinceChoices, provinceLabel } from '../../../src/works/planning/form/choice/places';
import { ErrorBanner } from '../../../src/works/planning/form/error-banner';
import { Field } from '../../../src/works/planning/form/field';
import { Section } from '../../../src/works/planning/form/section';
import { SelectField } from '../../../src/works/planning/form/select-field';
import { StartTextInput } from '../../../src/works/planning/form/start-text-input';
import { TextAction } from '../../../src/works/planning/form/text-action';
import { DateTimeField } from '../../../src/works/planning/form/when/date-time-field';
import { proposedWindow } from '../../../src/works/planning/form/when/proposed-window';
import { StatusLabel } from '../../../src/works/status/status-label';

interface FormPartsProps {
  locationId: string;
  timeZone: string;
}

/** Every part of the forms of a work, in one that does nothing. */
export function FormParts({ locationId, timeZone }: FormPartsProps) {
  const { state } = useStaffMembers(locationId, true);
  const staff = state.status === 'ready' ? state.data : [];
  const [title, setTitle] = useState(
    'Sanificazione dell’impianto di spillatura e controllo delle guarnizioni in cantina',
  );
  const [start, setStart] = useState(() => proposedWindow(new Date(), timeZone).start);
  const [remind, setRemind] = useState('7');
  const [template, setTemplate] = useState<string | null>(null);
  const [chosen, setChosen] = useState<readonly string[]>([]);
  const [province, setProvince] = useState<string | null>(null);
  const [open, setOpen] = useState<'staff' | 'province' | null>(null);
  const close = () => setOpen(null);
  return (
    <Screen belowBar>
      <ScrollView contentContainerStyle={styles.column}>
        <View style={styles.statuses}>
          {WORK_STATUS_ORDER.map((status) => (
            <StatusLabel key={status} status={status} />
          ))}
        </View>
        <Section title="Mansione" action={<TextAction label="Modifica" onPress={() => {}} />}>
          <Field label="Titolo">
            <StartTextInput accessibilityLabel="Titolo" value={title} onChangeText={setTitle} />
          </Field>
          <DateTimeField label="Inizio" value={start} onChange={setStart} />
          <RemindField value={remind} onChange={setRemind} />
          <ChecklistTemplateField locationId={locationId} value={template} onChange={setTemplate} />
          <Field label="Assegnata a">
            <SelectField
              accessibilityLabel="Assegnata a"
              value={assigneesLabel(staff, chosen)}
              placeholder="Nessuno"
              onPress={() => setOpen('staff')}
            />
          </Field>
          <Field label="Provincia">
            <SelectField
              accessibilityLabel="Provincia"
              value={province && provinceLabel(province)}
              placeholder="Scegli"
              onPress={() => setOpen('province')}
            />
          </Field>
          <ErrorBanner error={new TypeError('Network request failed')} />
        </Section>
      </ScrollView>
      {open === 'staff' && (
        <StaffPickerDialog
          staff={staff}
          chosen={chosen}
          onClose={close}
          onDone={(ids) => {
            setChosen(ids);
            close();
          }}
        />
      )}
      {open === 'province' && (
        <ChoiceDialog
          searchable
          title="Provincia"
          choices={provinceChoices()}
          selectedKey={province}
          onClose={close}
          onPick={(key) => {
            setProvince(key);
            close();
          }}
        />
      )}
    </Screen>
  );
}

const styles = StyleSheet.create({
  column: { width: '100%', maxWidth: 720, alignSelf: 'center', gap: spacing.md, padding: spacing.md },
  statuses: { flexDirection: 'row', flexWrap: 'wrap', gap: spacing.sm },
});
