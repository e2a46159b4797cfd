import { useState } from 'react';
import type { StoredFile } from '../../../platform/documents/documents';
import { PosButton } from '../../../ui/kit/controls/pos-button';
import { PosTextInput } from '../../../ui/kit/controls/pos-text-input';
import { PosText } from '../../../ui/kit/text/pos-text';
import { Field } from '../../planning/form/field';
import { attachFile } from '../keep-media';
import { StepFrame } from '../step-frame';
import type { CompileStepProps } from '../step-props';
import { SigningSheet } from './signing-sheet';

export function SignatureStep({ work, gestures, onNext, onBack, stepNumber, stepCount }: CompileStepProps) {
  const signedBy = work.customerSignerName;
  const [name, setName] = useState(signedBy ?? '');
  const [isSigning, setSigning] = useState(false);
  const [problem, setProblem] = useState<string | null>(null);
  const signerName = name.trim();

  function sign(): void {
    setProblem(signerName ? null : 'Scrivi chi firma.');
    setSigning(signerName !== '');
  }

  function save(file: StoredFile): void {
    const media = { contentType: 'image/png', assetType: 'CHECKLIST_SIGNATURE' } as const;
    attachFile(gestures, work.id, file, media, (mediaId) =>
      gestures.setSignature({ workId: work.id, signerName, mediaId }),
    );
    setSigning(false);
  }

  return (
    <StepFrame
      {...{ stepNumber, stepCount, onBack, onNext }}
      title="Firma del cliente"
      problem={problem}
      onSkip={signedBy ? null : onNext}
    >
      <Field label="Chi firma">
        <PosTextInput
          accessibilityLabel="Chi firma"
          placeholder="Nome e ruolo, per esempio Amministratore"
          value={name}
          onChangeText={setName}
        />
      </Field>
      {signedBy ? (
        <PosText>Firmato da {signedBy}.</PosText>
      ) : (
        <PosText tone="muted">Non ancora firmato. La firma è facoltativa.</PosText>
      )}
      <PosButton label={signedBy ? 'Firma di nuovo' : 'Firma'} color="neutral" variant="outlined" onPress={sign} />
      {isSigning && (
        <SigningSheet
          signerName={signerName}
          onSigned={save}
          onEmpty={() => {
            setProblem('Il foglio è vuoto.');
            setSigning(false);
          }}
          onClose={() => setSigning(false)}
        />
      )}
    </StepFrame>
  );
}
