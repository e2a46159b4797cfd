import { PosTextInput } from '../../../../ui/kit/controls/pos-text-input';
import { ChecklistTemplateField } from '../../form/checklist-template-field';
import { Field } from '../../form/field';
import { Section } from '../../form/section';
import { StartTextInput } from '../../form/start-text-input';
import type { CreateWizard } from '../use-create-wizard';

const OPTIONAL = 'Facoltativo';
const TO_DO = "Che cosa c'è da fare";

export function WhatPage({ wizard: { planner, draft, edit } }: { wizard: CreateWizard }) {
  return (
    <Section title={`${TO_DO}?`}>
      <Field label="Titolo">
        <StartTextInput
          accessibilityLabel="Titolo"
          placeholder={planner.isTask ? 'Es. Pulizia cella frigo' : OPTIONAL}
          value={draft.title}
          onChangeText={(title) => edit({ title })}
        />
      </Field>
      <Field label={TO_DO}>
        <PosTextInput
          multiline
          accessibilityLabel={TO_DO}
          placeholder={planner.isTask ? OPTIONAL : TO_DO}
          value={draft.instructions}
          onChangeText={(instructions) => edit({ instructions })}
        />
      </Field>
      {planner.isTask && (
        <ChecklistTemplateField
          value={draft.checklistTemplateId}
          onChange={(checklistTemplateId) => edit({ checklistTemplateId })}
        />
      )}
    </Section>
  );
}
