import { useState } from 'react';
import { messageOf } from '../../domain/message-of';
import { hubService } from '../../links/hub/hub';
import { probeActivePrinter } from '../../print/stack/active-printer-probe';
import { hubControlReason } from '../../print/texts/off-reasons';
import { diskTextOr } from '../../store/db/disk-error';
import { takePrinterCertificate, unconfirmedPrinters } from '../../store/settings/printer-certificates';
import { PosButton } from '../../ui/kit/controls/pos-button';
import { Observed } from '../../platform/observed';
import { useObserved } from '../../ui/kit/observed';
import { PosDialog } from '../../ui/kit/surfaces/pos-dialog';
import { PosText } from '../../ui/kit/text/pos-text';
import { useStored } from '../../ui/use-stored';

/** Certificates that somebody wants to look into first. */
const putOff = new Observed<readonly string[]>([]);

export const askAboutPrintersAgain = () => putOff.set([]);

/** Wherever somebody is in the app, receipts wait for a printer that was replaced, or has made itself a new certificate. */
export function NewCertificatePrompt() {
  useObserved(hubService.state);
  const later = useObserved(putOff);
  const [problem, setProblem] = useState<string | null>(null);
  const hub = hubService.getHubDeps();
  const unconfirmed = useStored(() => hub && unconfirmedPrinters(hub.db, hub.fiscalPrinters), [hub]);
  const printer = unconfirmed?.find(({ certificate }) => !later.includes(certificate));
  if (!hub || !printer) return null;

  const { id, name, ip, certificate } = printer;
  const putItOff = () => putOff.set([...later, certificate]);
  function take() {
    setProblem(null);
    try {
      takePrinterCertificate(hub!.db, id, certificate);
      // What waits for it starts as soon as it answers.
      void probeActivePrinter(id);
    } catch (error) {
      setProblem(diskTextOr(error, messageOf(error)));
    }
  }
  return (
    <PosDialog
      // Each printer in a window of its own: the second half of a double tap must not answer for the next one.
      key={certificate}
      visible
      title={`«${name}» è la vostra stampante?`}
      text="Si presenta con un certificato nuovo, come fa una stampante sostituita o aggiornata. Gli scontrini aspettano la risposta."
      onDismiss={putItOff}
      problem={problem}
      actions={
        <PosButton label="Sì, è la nostra" disabledReason={hubControlReason(hub.db, hub.locationId)} onPress={take} />
      }
      cancel={<PosButton label="Non ora" variant="outlined" color="neutral" onPress={putItOff} />}
    >
      <PosText tone="muted">
        Se nessuno l’ha toccata, all’indirizzo {ip} può rispondere un altro apparecchio: controlla prima. La domanda
        resta fra gli avvisi.
      </PosText>
    </PosDialog>
  );
}
