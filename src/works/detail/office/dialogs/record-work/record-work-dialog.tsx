/*
 * Shows the steps of recording work one at a time and picks the buttons that go with each. The
 * state and the actions come from useRecordWork; here they are only mapped to a page, its content
 * and its buttons. The usual path is hours, then service, then submit. Ticking that there are no
 * hours leads straight to closing the work, and hours that arrived meanwhile interrupt with a
 * question.
 */
import { CheckRow } from '../../../../../ui/kit/controls/check-row';
import { PosButton } from '../../../../../ui/kit/controls/pos-button';
import { Stack } from '../../../../../ui/kit/layout/stack';
import { PosDialog } from '../../../../../ui/kit/surfaces/pos-dialog';
import { PosText } from '../../../../../ui/kit/text/pos-text';
import { problemOf } from '../../../../planning/form/problem-of';
import { HoursPage } from './hours-page';
import { DoneFields, ServicePage } from './service-page';
import { useRecordWork, type RecordWork, type RecordWorkProps } from './use-record-work';

/** Records hours, and closes the work with them or without. */
export function RecordWorkDialog(props: RecordWorkProps) {
  const recording = useRecordWork(props);
  const { form, edit, completing, canRecord, skipHours, problem, error } = recording;
  // The order matters: the question about arrived hours beats everything, and skipping hours beats
  // the step that the form is on.
  const page = recording.arrivedText ? 'arrived' : skipHours ? 'done' : form.step;
  // The checkbox goes by form.step and not by the page, so it stays visible on the 'done' page and
  // can be unticked there to get back to the hours.
  return (
    <PosDialog
      visible
      title={completing ? 'Completa' : 'Registra lavoro'}
      onDismiss={props.onClose}
      problem={problemOf(problem, error)}
      page={String(page)}
      {...pageButtons(recording, page)}
    >
      <Stack gap="md">
        {page !== 'arrived' && form.step === 1 && completing && canRecord && (
          <CheckRow label="Nessuna ora da aggiungere" on={skipHours} onPress={() => edit({ skipHours: !skipHours })} />
        )}
        {form.step === 1 && !canRecord && (
          <PosText tone="muted">
            {props.caps.staffRead
              ? 'Non ci sono tecnici a cui dare le ore. Puoi solo chiuderlo senza ore.'
              : 'Nessun tecnico è assegnato a questo intervento, quindi da qui non si possono registrare ore. Puoi solo chiuderlo senza ore.'}
          </PosText>
        )}
        {page === 'arrived' && (
          <PosText>
            Intanto sono arrivate altre ore: {recording.arrivedText}. Sono le stesse che stai registrando?
          </PosText>
        )}
        {page === 'done' && <DoneFields recording={recording} />}
        {page === 1 && <HoursPage recording={recording} />}
        {page === 2 && <ServicePage recording={recording} />}
      </Stack>
    </PosDialog>
  );
}

/**
 * Answers props that are spread into the dialog: the main button as actions, the other one as
 * cancel.
 */
function pageButtons(recording: RecordWork, page: 'arrived' | 'done' | 1 | 2) {
  const { canRecord, busy, goOn, goBack, submit, addToArrived, onClose } = recording;
  const saving = busy ? 'Sto salvando…' : null;
  // Here both buttons write and both wait while busy. The same hours call submit with true, other
  // hours call addToArrived, and there is no way back to the form among them.
  if (page === 'arrived') {
    const add = { label: 'Si aggiungono', disabledReason: saving, onPress: () => void addToArrived() };
    return {
      actions: <PosButton label="Sono le stesse" disabledReason={saving} onPress={() => void submit(true)} />,
      cancel: <PosButton {...add} variant="outlined" color="neutral" />,
    };
  }
  // Blocks only the way from the hours to the service. The 'done' page stays open to a work
  // without technicians, which can still be closed.
  const nobody = canRecord ? null : 'Nessun tecnico assegnato a cui dare le ore.';
  // Avanti merely turns the page, so being busy doesn't disable it; the buttons that submit are
  // disabled by it.
  const onward =
    page === 1
      ? { label: 'Avanti', disabledReason: nobody, onPress: goOn }
      : { label: page === 2 ? 'Registra' : 'Completa', disabledReason: saving, onPress: () => void submit() };
  // Only the service page has a step before it; elsewhere the second button closes the dialog.
  const back = page === 2 ? { label: 'Indietro', onPress: goBack } : { label: 'Annulla', onPress: onClose };
  return {
    actions: <PosButton {...onward} />,
    cancel: <PosButton {...back} variant="outlined" color="neutral" />,
  };
}
