import { useEffect, useState, type ReactNode } from 'react';
import { formatCents } from '../../domain/money/cents';
import { messageOf } from '../../domain/message-of';
import type { HubDeps } from '../../links/hub/hub-deps';
import { hubService } from '../../links/hub/hub';
import { log } from '../../platform/log';
import { isUploadableKind } from '../../print/ledger/ledger-entry';
import { twiceIssued } from '../../print/ledger/twice-issued';
import type { IssuedDocument } from '../../print/receipts/paper-check/issued-in-cloud';
import { answerToFiscalNumbers } from '../../print/receipts/paper-check/typed-numbers';
import type { HubEntry } from '../../print/stack/hub-entry';
import { dayHhmm, describeEntry } from '../../print/texts/describe-job';
import { NOT_STORED_TEXT } from '../../print/texts/off-reasons';
import type { DocumentInDoubt } from '../../print/unsettled/document-in-doubt';
import { houseNow } from '../../store/server-clock';
import { PosButton } from '../../ui/kit/controls/pos-button';
import { PosDialog } from '../../ui/kit/surfaces/pos-dialog';
import { PosText } from '../../ui/kit/text/pos-text';
import { checkNeedsCheckOnServer } from './check-on-server';
import { NumberEntry } from './number-entry';
import { openForm } from './number-form';

type Stage = 'checking' | 'resolved' | 'ask' | 'number';

const WAITING: Record<DocumentInDoubt['mode'], (ledger: HubDeps['ledger']) => readonly HubEntry[]> = {
  needs_check: (ledger) => ledger.needsCheck(),
  record: (ledger) => ledger.failed(),
};

const DIGITAL_RT =
  'Questa RT emette scontrini digitali: può averlo emesso anche senza carta. Controlla l’ultimo documento della RT prima di ristampare.';

/** Settles a print job of which nobody knows whether it is on paper. Another job needs another dialog. */
export function NeedsCheckDialog({ entry, mode, onClose }: DocumentInDoubt & { onClose: () => void }) {
  const { id, kind, amountCents, jobAt } = entry;
  const isDocument = isUploadableKind(kind);
  const [stage, setStage] = useState<Stage>(isDocument ? 'checking' : 'ask');
  const [problem, setProblem] = useState<string | null>(null);
  const [issued, setIssued] = useState<IssuedDocument | null>(null);
  const [prefill] = useState(() => hubService.needsCheckPrefill(entry));
  const [form, setForm] = useState(() => openForm(prefill));

  useEffect(() => {
    if (!isDocument) return;
    let isShown = true;
    void checkNeedsCheckOnServer(id)
      .catch((error) => {
        log.error('hub: documento non controllato', id, messageOf(error));
        return null;
      })
      .then((answer) => {
        if (!isShown) return;
        setIssued(answer);
        setStage(answer ? 'resolved' : mode === 'record' ? 'number' : 'ask');
      });
    return () => void (isShown = false);
  }, [id, isDocument, mode]);

  /** The printer's counters, or somebody at another page, may have settled it since it was drawn. */
  function answer(settle: () => void): void {
    try {
      const hub = hubService.getHubDeps();
      if (hub && WAITING[mode](hub.ledger).some((waiting) => waiting.id === id)) settle();
      onClose();
    } catch (error) {
      log.error('hub: risposta sul documento non registrata', id, messageOf(error));
      setProblem(`Risposta non registrata: ${NOT_STORED_TEXT}.`);
    }
  }

  const resolve = (isPrinted: boolean) => answer(() => hubService.resolveNeedsCheck(id, isPrinted));
  function record(): void {
    const sample = prefill.printers.find((printer) => printer.id === form.printerId)?.sample ?? null;
    const numbers = answerToFiscalNumbers(form, sample);
    if (!numbers) return;
    const other = hubService.getHubDeps()?.ledger.otherWithNumbers(id, numbers);
    // Whoever voids this document later would void that one on the printer.
    if (other) return setProblem(`Questo numero è di un altro documento: ${describeEntry(other)}. Rileggi la carta.`);
    answer(() => hubService.resolveNeedsCheckWithNumbers(id, numbers));
  }

  const [it, It] = kind === 'void' ? ['l’annullo', 'L’annullo'] : ['lo scontrino', 'Lo scontrino'];
  const isTwice = stage === 'resolved' && isTwiceIssued(id);
  const amount = amountCents === null ? '' : ` da ${formatCents(amountCents)}`;
  const wayOut = (label: string, leave = onClose) => (
    <PosButton label={label} variant="outlined" color="neutral" onPress={leave} />
  );

  const stages: Record<Stage, () => { title: string; body: ReactNode; actions?: ReactNode; cancel?: ReactNode }> = {
    checking: () => ({
      title: 'Controllo',
      body: <PosText tone="muted">{`Chiedo a Brimel se ${it} risulta già emesso…`}</PosText>,
      cancel: wayOut('Chiudi'),
    }),
    resolved: () => ({
      title: 'Già risolto',
      body: (
        <PosText>
          {`${It}${amount} risulta già emesso come `}
          <PosText weight="bold">{issued?.code}</PosText>
          {isTwice
            ? '. Può essere uscito due volte: gli avvisi dicono dove guardare.'
            : ". Non serve fare niente: l'avviso si chiude da solo."}
        </PosText>
      ),
      actions: <PosButton label="Ok" variant="outlined" onPress={onClose} />,
    }),
    ask: () => ({
      title: isDocument ? `È uscito ${it}${amount}?` : 'È uscito il foglio?',
      body: (
        <>
          <PosText tone="muted">{`${dayHhmm(jobAt, houseNow())} · Non si sa se è uscito. Guarda la stampante.`}</PosText>
          {isDocument && wasSentToDigitalRt(id) && (
            <PosText variant="caption" tone="danger" weight="medium">
              {DIGITAL_RT}
            </PosText>
          )}
        </>
      ),
      actions: [
        <PosButton key="no" label="No, ristampa" color="error" onPress={() => resolve(false)} />,
        <PosButton
          key="yes"
          label="Sì, è uscito"
          onPress={isDocument ? () => setStage('number') : () => resolve(true)}
        />,
      ],
      cancel: wayOut('Chiudi'),
    }),
    number: () => ({
      title: 'Scrivi il numero stampato in alto',
      body: (
        <NumberEntry
          document={describeEntry(entry)}
          printers={prefill.printers}
          form={form}
          onEdit={(edit) => {
            setProblem(null);
            setForm(edit);
          }}
          onRecord={record}
        />
      ),
      cancel: mode === 'record' ? wayOut('Chiudi') : wayOut('Non leggo il numero: chiudi senza', () => resolve(true)),
    }),
  };
  const askAgain = () => {
    setProblem(null);
    setStage('ask');
  };
  const { title, body, actions, cancel } = stages[stage]();
  return (
    <PosDialog
      visible
      title={title}
      page={stage}
      // Without it, who has tapped "Sì, è uscito" by mistake finds only buttons that say so, too.
      onBack={stage === 'number' && mode === 'needs_check' ? askAgain : undefined}
      onDismiss={onClose}
      problem={problem}
      actions={actions}
      cancel={cancel}
    >
      {body}
    </PosDialog>
  );
}

function isTwiceIssued(id: string): boolean {
  const hub = hubService.getHubDeps();
  return hub !== null && twiceIssued(hub.db).some((receipt) => receipt.id === id);
}

function wasSentToDigitalRt(id: string): boolean {
  const hub = hubService.getHubDeps();
  const printerId = hub?.ledger.printerIdOf(id);
  return hub?.fiscalPrinters.some((printer) => printer.id === printerId && printer.ereceiptEnabled === true) ?? false;
}
