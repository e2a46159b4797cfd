import { useState } from 'react';
import type { ChecklistTemplate } from '../../../api/operations/works/checklists';
import { fieldCountText } from '../../../domain/works/checklists/field-kinds';
import { PosText } from '../../../ui/kit/text/pos-text';
import { useTill } from '../../../ui/navigation/till';
import { useChecklistTemplates } from '../../data/online/use-works';
import { ChoiceDialog } from './choice/choice-dialog';
import { Field } from './field';
import { SelectField } from './select-field';

interface ChecklistTemplateFieldProps {
  /** The template's id; null for no checklist. */
  value: string | null;
  onChange: (templateId: string | null) => void;
}

const LABEL = 'Modello di checklist';

const NO_CHECKLIST = 'Nessuna checklist';

export function ChecklistTemplateField({ value, onChange }: ChecklistTemplateFieldProps) {
  const { state } = useChecklistTemplates(useTill().locationId, false);
  const [choosing, setChoosing] = useState(false);
  const templates: readonly ChecklistTemplate[] = state.status === 'ready' ? state.data : [];
  const chosen = templates.find(({ id }) => id === value);
  const archived = state.status === 'ready' ? 'Modello archiviato' : null;
  return (
    <Field label={LABEL}>
      <SelectField
        accessibilityLabel={LABEL}
        value={value === null ? NO_CHECKLIST : (chosen?.name ?? archived)}
        placeholder={state.status === 'error' ? 'Modelli non letti' : 'Sto leggendo i modelli…'}
        disabled={state.status !== 'ready'}
        onPress={() => setChoosing(true)}
      />
      {state.status === 'error' && (
        <PosText variant="caption" tone="danger">
          Non riesco a leggere i modelli: controlla la connessione e riprova.
        </PosText>
      )}
      {chosen && chosen.fields.length > 0 && (
        <PosText variant="caption" tone="muted">
          {chosen.fields.map(({ label }) => label).join(', ')}
        </PosText>
      )}
      {choosing && (
        <ChoiceDialog
          title={LABEL}
          choices={[
            { key: '', label: NO_CHECKLIST },
            ...templates.map(({ id, name, fields }) => ({
              key: id,
              label: `${name} · ${fieldCountText(fields.length)}`,
            })),
          ]}
          selectedKey={value ?? ''}
          onPick={(key) => {
            onChange(key || null);
            setChoosing(false);
          }}
          onClose={() => setChoosing(false)}
        />
      )}
    </Field>
  );
}
