import { useState } from 'react';
import type { DraftValue } from '../../../domain/works/checklists/answers/checklist-draft';
import { Panel } from '../../../ui/kit/surfaces/panel';
import { PosText } from '../../../ui/kit/text/pos-text';
import { workLevelGroups } from '../cards/detail-cards';
import { draftOf, withEdit, type Edits } from '../edits';
import { compileGestures, runCompileGestures } from '../gestures/compile-gestures';
import { StepFrame } from '../step-frame';
import { useTellDirty, type CompileStepProps } from '../step-props';
import { localReportText } from '../summary/local-report-text';
import {
  answerValueOf,
  changedAnswers,
  draftOfAnswer,
  placeOf,
  questionsOf,
  unreadableReason,
  type AskedQuestion,
} from './answer-drafts';
import { FieldInput } from './field-input';

/** Asks one question a page, and shows in the end what the customer will read. */
export function QuestionStep({ work, gestures, onNext, onBack, onDirty, stepNumber, stepCount }: CompileStepProps) {
  const questions = questionsOf(workLevelGroups(work));
  const [edits, setEdits] = useState<Edits<DraftValue>>({});
  /** Named: a question that the office adds meanwhile must not come under the fingers of whoever answers another. */
  const [asked, setAsked] = useState<AskedQuestion>({ place: 0, fieldId: questions[0]?.field.fieldId });
  const place = placeOf(questions, asked);
  const setPlace = (next: number) => setAsked({ place: next, fieldId: questions[next]?.field.fieldId });
  useTellDirty(Object.keys(edits).length > 0, onDirty);

  const frame = {
    stepNumber,
    stepCount,
    onBack: place > 0 ? () => setPlace(Math.min(place, questions.length) - 1) : onBack,
  };
  const question = questions[place];
  if (!question) {
    return (
      <StepFrame {...frame} title="Il tuo rapporto" onNext={onNext}>
        <Report text={localReportText(work)} />
      </StepFrame>
    );
  }

  const { field } = question;
  const stored = draftOfAnswer(field);
  const draft = draftOf(edits, field.fieldId, stored);
  const hasAnswer = answerValueOf(field, draft) !== null;
  const unread = unreadableReason(field, draft);
  const problem = unread ?? (field.required && !hasAnswer ? 'Questa domanda è obbligatoria.' : null);
  const goOn = () => setPlace(place + 1);

  function save(changes: Edits<DraftValue>): void {
    const answers = changedAnswers(
      questions.map((question) => question.field),
      changes,
    );
    runCompileGestures(gestures, work.id, compileGestures(work, { step: 'checklists', answers }));
    setEdits({});
    goOn();
  }

  return (
    <StepFrame
      // Each question is read from its top.
      key={field.fieldId}
      {...frame}
      title={field.label}
      subtitle={question.place}
      onNext={() => save(edits)}
      nextDisabledReason={problem}
      problem={unread}
      onSkip={field.required || hasAnswer ? null : goOn}
    >
      <FieldInput
        field={field}
        value={draft}
        onChange={(value, isWhole) => {
          const changes = withEdit(edits, field.fieldId, stored, value);
          if (isWhole) save(changes);
          else setEdits(changes);
        }}
      />
      <PosText variant="caption" tone="muted">
        {field.kind === 'MULTI_CHOICE'
          ? 'Più risposte possibili: spunta quelle giuste e tocca «Avanti».'
          : 'Un tocco salva e passa alla domanda dopo.'}
      </PosText>
    </StepFrame>
  );
}

const Report = ({ text }: { text: string | null }) => (
  <>
    {text === null ? (
      <PosText tone="muted">Il rapporto si scrive dalle risposte: per ora non c’è niente da scrivere.</PosText>
    ) : (
      <Panel>
        <PosText>{text}</PosText>
      </Panel>
    )}
    <PosText variant="caption" tone="muted">
      Le frasi le ha scritte l’ufficio sulle risposte. Una risposta senza frase compare come «Domanda: risposta».
    </PosText>
  </>
);
