import { useEffect, useLayoutEffect, useState } from 'react';
import { graphqlExecutor } from '../../api/execute-graphql';
import { customerLabel } from '../../store/customers/customer-label';
import type { CustomerRecord } from '../../store/customers/records';
import { PosButton } from '../../ui/kit/controls/pos-button';
import { Stack } from '../../ui/kit/layout/stack';
import { useObserved } from '../../ui/kit/observed';
import { PosDialog } from '../../ui/kit/surfaces/pos-dialog';
import { PosText } from '../../ui/kit/text/pos-text';
import { useTill } from '../../ui/navigation/till';
import { useStored } from '../../ui/use-stored';
import { InvoicingQrScanner } from '../scanner/invoicing-qr-scanner';
import { isTouched, type CustomerSeed } from './customer-draft';
import { CustomerFormFields } from './customer-form-fields';
import { CustomerFormOpening } from './customer-form-opening';
import type { CustomerFormPlace } from './customer-form-state';
import { customerFormView } from './customer-form-view';
import { Banner } from './form-banner';

export interface CustomerFormProps extends Pick<CustomerFormPlace, 'onQueued' | 'onSaved'> {
  /** Its owner closes it, once it has heard that the customer is saved or that the operator has left. */
  visible: boolean;
  /** Null for a new one. */
  customer: CustomerRecord | null;
  seed?: CustomerSeed | null;
  saveLabel?: string;
  onDismiss(): void;
}

/** Makes a customer, or corrects one. */
export function CustomerForm({ visible, customer, seed = null, saveLabel, onDismiss, ...owner }: CustomerFormProps) {
  const { db, locationId } = useTill();
  const place = { ...owner, db, locationId, executor: graphqlExecutor };
  const [shown, show] = useState<{ opening: CustomerFormOpening; visible: boolean; number: number } | null>(null);
  // What is typed outlives a customer who is read again meanwhile.
  if (visible && !(shown?.visible && shown.opening.isFor(customer, seed))) {
    const opening = new CustomerFormOpening(place, customer, seed);
    show({ opening, visible, number: (shown?.number ?? 0) + 1 });
  }
  if (!visible && shown?.visible) show({ ...shown, visible });
  useLayoutEffect(() => shown?.opening.serve(place));
  return (
    shown && (
      <FormWindow
        key={shown.number}
        opening={shown.opening}
        visible={visible}
        saveLabel={saveLabel}
        onDismiss={onDismiss}
      />
    )
  );
}

interface FormWindowProps extends Pick<CustomerFormProps, 'visible' | 'saveLabel' | 'onDismiss'> {
  opening: CustomerFormOpening;
}

function FormWindow({ opening, visible, saveLabel, onDismiss }: FormWindowProps) {
  const state = useObserved(opening.state);
  const { draft, notice, errorText, isChecking } = state;
  const [isLeaving, setLeaving] = useState(false);
  const [isScanning, setScanning] = useState(false);
  useEffect(() => {
    if (!visible) return;
    opening.begin();
    return () => opening.end();
  }, [opening, visible]);

  const refusal = useStored(opening.readRefusal, [opening, draft.edited]);
  const view = customerFormView(draft, { mayWrite: opening.mayWrite, refusal, notice });
  const leave = () => (isTouched(draft) ? setLeaving(true) : onDismiss());
  const closeScanner = () => setScanning(false);
  return (
    <PosDialog
      visible={visible}
      title={view.title}
      width={FORM_WIDTH_DP}
      problem={errorText}
      onBack={leave}
      onDismiss={leave}
      cancel={<PosButton label="Annulla" variant="outlined" color="neutral" onPress={leave} />}
      actions={
        <PosButton
          label={saveLabel ?? view.saveLabel}
          disabledReason={isChecking ? 'Sto controllando se il cliente è già presente…' : view.missing}
          onPress={opening.save}
        />
      }
    >
      <Stack>
        {view.banners.map((banner) => (
          <Banner key={banner.text} {...banner} />
        ))}
        <CustomerFormFields
          opening={opening}
          state={state}
          view={view}
          onScan={() => {
            opening.clearNotice();
            setScanning(true);
          }}
        />
        {view.missing === null && (
          <PosText variant="caption" tone="muted">
            Il cliente è salvato su questo dispositivo e parte con la coda: sul gestionale comparirà appena c’è la rete.
          </PosText>
        )}
      </Stack>
      <InvoicingQrScanner
        visible={isScanning && visible}
        hint="Inquadra il QR dei dati di fatturazione o la tessera del cliente."
        onDismiss={closeScanner}
        onData={(data) => {
          closeScanner();
          opening.fill(data, 'qr');
        }}
        onAccountQr={(token) => {
          closeScanner();
          void opening.readCard(token);
        }}
      />
      <UpdateQuestion opening={opening} />
      <PosDialog
        visible={isLeaving && visible}
        title="Uscire senza salvare?"
        text="Le modifiche fatte a questo cliente andranno perse."
        onDismiss={() => setLeaving(false)}
        actions={
          <PosButton
            label="Esci senza salvare"
            color="error"
            onPress={() => {
              setLeaving(false);
              onDismiss();
            }}
          />
        }
        cancel={
          <PosButton
            label="Continua a modificare"
            variant="outlined"
            color="neutral"
            onPress={() => setLeaving(false)}
          />
        }
      />
    </PosDialog>
  );
}

function UpdateQuestion({ opening }: { opening: CustomerFormOpening }) {
  const { question, draft } = useObserved(opening.state);
  const name = question && customerLabel(question.customer, 'Un cliente');
  const archived = draft.edited ? ARCHIVED_MEANWHILE : ARCHIVED;
  return (
    <PosDialog
      visible={question !== null}
      title="Aggiornare il cliente?"
      text={`${name} ${question?.archived ? archived : DIFFERENT}`}
      onDismiss={opening.dismissQuestion}
      actions={
        <PosButton label={question?.archived ? 'Riattiva e aggiorna' : 'Aggiorna'} onPress={opening.confirmUpdate} />
      }
      cancel={<PosButton label="Annulla" variant="outlined" color="neutral" onPress={opening.dismissQuestion} />}
    />
  );
}

const HAS_THESE_IDS = 'ha già questa partita IVA o questo codice fiscale,';
const DIFFERENT = `${HAS_THESE_IDS} ma con dati diversi. Vuoi aggiornarlo con i dati nuovi?`;
const ARCHIVED = `${HAS_THESE_IDS} ma è archiviato. Vuoi riattivarlo e aggiornarlo con i dati che hai scritto?`;
const ARCHIVED_MEANWHILE =
  'non è più fra i clienti di questa sede: l’ufficio lo ha archiviato. Vuoi riattivarlo e aggiornarlo con i dati che hai scritto?';

const FORM_WIDTH_DP = 720;
