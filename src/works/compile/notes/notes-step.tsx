import { useState } from 'react';
import { PosButton } from '../../../ui/kit/controls/pos-button';
import { PosTextInput } from '../../../ui/kit/controls/pos-text-input';
import { Panel } from '../../../ui/kit/surfaces/panel';
import { PosText } from '../../../ui/kit/text/pos-text';
import { detailCards } from '../cards/detail-cards';
import { compileGestures, runCompileGestures } from '../gestures/compile-gestures';
import { StepFrame } from '../step-frame';
import { useTellDirty, type CompileStepProps } from '../step-props';

export function NotesStep({ work, caps, gestures, onNext, onDirty, ...frame }: CompileStepProps) {
  const [body, setBody] = useState('');
  const [inReport, setInReport] = useState(false);
  const isWritten = body.trim() !== '';
  useTellDirty(isWritten, onDirty);
  const card = detailCards(work, caps).cards.find(({ id }) => id === 'notes');
  const isRequired = card?.required ?? false;

  function goOn(): void {
    runCompileGestures(gestures, work.id, compileGestures(work, { step: 'notes', body, inReport }));
    onNext();
  }

  return (
    <StepFrame
      stepNumber={frame.stepNumber}
      stepCount={frame.stepCount}
      title="Vuoi aggiungere qualcosa?"
      onBack={frame.onBack}
      onNext={goOn}
      nextDisabledReason={
        isRequired && !card?.filled && !isWritten ? 'Scrivi una nota: senza checklist è obbligatoria.' : null
      }
      onSkip={isRequired ? null : onNext}
    >
      {work.notes.map((note) => (
        <Panel key={note.id}>
          <PosText>{note.body}</PosText>
          <PosText variant="caption" tone="muted">
            {note.inReport ? 'Anche nel rapporto' : 'Solo per l’azienda'}
          </PosText>
        </Panel>
      ))}
      {caps.notes && (
        <>
          <PosTextInput
            multiline
            accessibilityLabel="Nota"
            placeholder="Scrivi una nota"
            value={body}
            onChangeText={setBody}
          />
          <PosButton
            label={`Anche nel rapporto: ${inReport ? 'acceso' : 'spento'}`}
            {...(inReport ? ({ variant: 'soft' } as const) : ({ variant: 'outlined', color: 'neutral' } as const))}
            onPress={() => setInReport(!inReport)}
          />
          <PosText variant="caption" tone="muted">
            {inReport ? 'La nota compare nel rapporto.' : 'Spento: la nota la vede solo l’azienda.'}
          </PosText>
        </>
      )}
    </StepFrame>
  );
}
