import { useState } from 'react';
import { StyleSheet } from 'react-native';
import type { FieldChecklistField } from '../../../domain/works/field-work';
import { PosButton } from '../../../ui/kit/controls/pos-button';
import { Panel } from '../../../ui/kit/surfaces/panel';
import { PosText } from '../../../ui/kit/text/pos-text';
import { spacing } from '../../../ui/kit/theme';
import { mediaPlaceholder } from '../../data/media/placeholder';
import { workLevelGroups } from '../cards/detail-cards';
import { StepFrame } from '../step-frame';
import type { CompileStepProps } from '../step-props';
import { PhotoCapture } from './photo-capture';

const photosOf = ({ answer }: Pick<FieldChecklistField, 'answer'>) =>
  Array.isArray(answer?.value) ? answer.value : [];

/** The pictures that the checklists about the whole work ask for. */
export function PhotosStep({ work, gestures, onNext, onBack, stepNumber, stepCount }: CompileStepProps) {
  const fields = workLevelGroups(work)
    .flatMap(({ checklist }) => checklist.fields)
    .filter(({ kind }) => kind === 'PHOTO');
  const [shootingFor, setShootingFor] = useState<string | null>(null);
  const shot = fields.find(({ fieldId }) => fieldId === shootingFor);
  return (
    <StepFrame
      {...{ stepNumber, stepCount, onBack, onNext }}
      title={fields.length > 0 ? 'Vuoi aggiungere foto?' : 'Foto'}
      onSkip={fields.length > 0 ? onNext : null}
    >
      {fields.length === 0 && <PosText tone="muted">Nessuna foto richiesta per questo intervento.</PosText>}
      {fields.map((field) => (
        <Panel key={field.fieldId} style={styles.field}>
          <PosText weight="medium">{field.label}</PosText>
          <PosText variant="caption" tone="muted">
            {countText(field)}
          </PosText>
          <PosButton
            label={photosOf(field).length > 0 ? 'Aggiungi' : 'Scatta'}
            color="neutral"
            variant="outlined"
            onPress={() => setShootingFor(field.fieldId)}
          />
        </Panel>
      ))}
      <PosText variant="caption" tone="muted">
        Le foto vanno in allegato al rapporto. Con i beni, quelle chieste dalla checklist si scattano sulla pagina di
        ogni bene.
      </PosText>
      {shot && (
        <PhotoCapture
          workId={work.id}
          gestures={gestures}
          onSaved={(mediaId) => {
            const value = [...photosOf(shot), mediaPlaceholder(mediaId)];
            gestures.answerChecklist({ workId: work.id, answers: [{ fieldId: shot.fieldId, value }] });
          }}
          onClose={() => setShootingFor(null)}
        />
      )}
    </StepFrame>
  );
}

function countText(field: FieldChecklistField): string {
  const count = photosOf(field).length;
  if (count > 0) return `${count} foto`;
  return field.required ? 'Obbligatoria' : 'Facoltativa';
}

const styles = StyleSheet.create({ field: { gap: spacing.sm } });
