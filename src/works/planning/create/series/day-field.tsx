import { useState } from 'react';
import { longDayLabel } from '../../../../domain/works/labels/day-labels';
import { addDays, addMonths } from '../../../../domain/works/times/calendar-days';
import { PosButton } from '../../../../ui/kit/controls/pos-button';
import { PosDialog } from '../../../../ui/kit/surfaces/pos-dialog';
import { PosText } from '../../../../ui/kit/text/pos-text';
import { Field } from '../../form/field';
import { SelectField } from '../../form/select-field';
import { Stepper } from '../../form/when/date-time-field';

interface DayFieldProps {
  label: string;
  value: string;
  onChange: (day: string) => void;
}

const UNITS = [
  { unit: 'Giorno', move: addDays },
  { unit: 'Mese', move: addMonths },
  { unit: 'Anno', move: (day: string, years: number) => addMonths(day, 12 * years) },
] as const;

export function DayField({ label, value, onChange }: DayFieldProps) {
  /** Null while the dialog is closed. */
  const [draft, setDraft] = useState<string | null>(null);
  const close = () => setDraft(null);
  const shown = draft ?? value;
  const text = longDayLabel(value);
  return (
    <Field label={label}>
      <SelectField value={text} accessibilityLabel={`${label}: ${text}`} onPress={() => setDraft(value)} />
      <PosDialog
        visible={draft !== null}
        title={label}
        onDismiss={close}
        cancel={<PosButton label="Annulla" variant="outlined" color="neutral" onPress={close} />}
        actions={
          <PosButton
            label="Fatto"
            onPress={() => {
              onChange(shown);
              close();
            }}
          />
        }
      >
        <PosText weight="bold" style={{ textAlign: 'center' }}>
          {longDayLabel(shown)}
        </PosText>
        {UNITS.map(({ unit, move }) => {
          const by = (steps: number) => () => setDraft((day) => day && move(day, steps));
          return (
            <Stepper
              key={unit}
              value={unit}
              back={{ label: `${unit} prima`, onPress: by(-1) }}
              on={{ label: `${unit} dopo`, onPress: by(1) }}
            />
          );
        })}
      </PosDialog>
    </Field>
  );
}
