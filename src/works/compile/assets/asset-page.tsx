import { useState } from 'react';
import { StyleSheet } from 'react-native';
import type { DraftValue } from '../../../domain/works/checklists/answers/checklist-draft';
import type { FieldChecklistField, FieldWork } from '../../../domain/works/field-work';
import { PosButton } from '../../../ui/kit/controls/pos-button';
import type { FormProblem } from '../../../ui/kit/forms/form-problem';
import { FormPart } from '../../../ui/kit/forms/form-scroll';
import { Row } from '../../../ui/kit/layout/row';
import { Stack } from '../../../ui/kit/layout/stack';
import { Panel } from '../../../ui/kit/surfaces/panel';
import { PosIcon } from '../../../ui/kit/text/pos-icon';
import { PosText } from '../../../ui/kit/text/pos-text';
import { spacing } from '../../../ui/kit/theme';
import type { WorkGestures } from '../../data/gestures/work-gestures';
import { mediaPlaceholder } from '../../data/media/placeholder';
import { draftOf, withEdit, type Edits } from '../edits';
import { PhotoCapture } from '../photos/photo-capture';
import { FieldInput } from '../questions/field-input';
import { StepFrame } from '../step-frame';
import { useTellDirty, type CompileStepProps } from '../step-props';
import { assetDraftOf, assetQuestions, isAnsweredHere, unsavedProblem, type AssetDraft } from './asset-questions';
import { recordAnswers, servicesFor } from './asset-records';
import type { DestinationView } from './destinations';

interface AssetPageProps {
  work: FieldWork;
  gestures: WorkGestures;
  assetId: string;
  code: string;
  /** The work expects it; otherwise it is another customer's. */
  isExpected: boolean;
  destination: DestinationView | null;
  onChangeDestination?: () => void;
  position: { index: number; total: number };
  stepNumber: number;
  stepCount: number;
  onDirty: CompileStepProps['onDirty'];
  onSaved: () => void;
  onCancel: () => void;
}

/** All that there is to say about the asset that was just read. */
export function AssetPage({ work, gestures, assetId, code, ...page }: AssetPageProps) {
  const groups = assetQuestions(work, assetId, ...servicesFor(work, assetId));
  const fields = groups.flatMap(({ checklist }) => checklist.fields);
  const [edits, setEdits] = useState<Edits<AssetDraft>>({});
  useTellDirty(Object.keys(edits).length > 0, page.onDirty);
  const [shootingFor, setShootingFor] = useState<string | null>(null);
  const shot = fields.find(({ fieldId }) => fieldId === shootingFor);
  const [problem, setProblem] = useState<FormProblem | null>(null);
  function change(field: FieldChecklistField, draft: AssetDraft): void {
    setProblem(null);
    setEdits(withEdit(edits, field.fieldId, assetDraftOf(field), draft));
  }

  function save(): void {
    const found = unsavedProblem(fields, edits);
    if (found) return setProblem(found);
    recordAnswers(gestures, work, { assetId, isExpected: page.isExpected }, edits);
    page.onSaved();
  }

  return (
    <StepFrame
      stepNumber={page.stepNumber}
      stepCount={page.stepCount}
      title={code}
      subtitle={`letto adesso · bene ${page.position.index} di ${page.position.total}`}
      onBack={page.onCancel}
      onNext={save}
      nextLabel="Salva"
      problem={problem}
    >
      {page.destination && <DestinationCard {...page.destination} onChange={page.onChangeDestination} />}
      {groups.map((group) => (
        <Panel key={group.templateId} style={styles.group}>
          <PosText weight="bold">{group.name}</PosText>
          {group.checklist.fields.filter(isAnsweredHere).map((field) => {
            const draft = draftOf(edits, field.fieldId, assetDraftOf(field));
            return (
              <FormPart key={field.fieldId} name={field.fieldId}>
                <Stack>
                  <PosText>{`${field.label}${field.required ? ' (obbligatoria)' : ''}`}</PosText>
                  {field.kind === 'PHOTO' ? (
                    <PhotoRow count={draft.length} onShoot={() => setShootingFor(field.fieldId)} />
                  ) : (
                    <FieldInput field={field} value={draft as DraftValue} onChange={(value) => change(field, value)} />
                  )}
                </Stack>
              </FormPart>
            );
          })}
        </Panel>
      ))}
      {fields.length === 0 && (
        <PosText tone="muted">Nessuna domanda per questo bene. Salva per passare al prossimo.</PosText>
      )}
      {shot && (
        <PhotoCapture
          workId={work.id}
          gestures={gestures}
          onSaved={(mediaId) => change(shot, [mediaPlaceholder(mediaId)])}
          onClose={() => setShootingFor(null)}
        />
      )}
    </StepFrame>
  );
}

const PhotoRow = ({ count, onShoot }: { count: number; onShoot: () => void }) => (
  <Row center>
    <PosText tone="muted" style={styles.grow}>
      {count > 0 ? `${count} foto` : 'Nessuna foto'}
    </PosText>
    <PosButton label={count > 0 ? 'Rifai' : 'Scatta'} color="neutral" variant="outlined" onPress={onShoot} />
  </Row>
);

const DestinationCard = ({ title, detail, onChange }: DestinationView & { onChange?: () => void }) => (
  <Panel style={styles.destination}>
    <Row center>
      <PosIcon name="arrow-left-right" tone="muted" />
      <PosText variant="caption" tone="muted" style={styles.grow}>
        Porta in
      </PosText>
      {onChange && <PosButton label="Cambia" color="neutral" variant="outlined" onPress={onChange} />}
    </Row>
    <PosText weight="bold">{title}</PosText>
    {detail && <PosText tone="muted">{detail}</PosText>}
  </Panel>
);

const styles = StyleSheet.create({
  group: { gap: spacing.md },
  destination: { gap: spacing.sm },
  grow: { flex: 1 },
});
