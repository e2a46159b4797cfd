/*
 * Shows the dialogs that can interrupt a till at work: the till taken by another device, the
 * session that is over, the silent hub and the hub that has moved. TillDeviceDialogs gathers the
 * IoT link, the current objection and the guest's payment, and settles which dialog may appear.
 * TillTakenDialog claims the till back or leaves the session. HubDialogs owns a HubTransfer, feeds
 * it the state of the link and draws what it publishes.
 */
import { useEffect, useMemo, useState } from 'react';
import { useOneAtATime } from '../../../ui/use-one-at-a-time';
import { HubRole } from '../../../api/schema-enums';
import { NO_DEVICES, NO_IOT_LINK, type IotLink, type TillDevices } from '../../../links/till-devices';
import { readLocationHub } from '../../../store/catalogue/readers/tills';
import type { TerminalHolder } from '../../../store/session/terminal-holder';
import type { TillSession } from '../../../store/session/till-session';
import { PosButton } from '../../../ui/kit/controls/pos-button';
import { useIsGuestPaying } from '../../../ui/kit/guest-pays';
import { Stack } from '../../../ui/kit/layout/stack';
import { useObserved } from '../../../ui/kit/observed';
import { PosDialog } from '../../../ui/kit/surfaces/pos-dialog';
import { PosText } from '../../../ui/kit/text/pos-text';
import { useTill } from '../../../ui/navigation/till';
import { claimTill, TAKE_OVER_FAILED } from '../claim/claim-till';
import { TILL_TAKEN_TITLE } from '../claim/in-use-prompt';
import { promptForTill } from '../claim/prompt-for-till';
import { TerminalInUseDialog } from '../claim/terminal-in-use-dialog';
import { settleObjection, useObjection } from '../opened/objections';
import { acknowledgeHubMoved, useHubMovedTo } from './hub-moved';
import { HubTransfer } from './hub-transfer';

interface TillDeviceDialogsProps {
  session: TillSession;
  iot?: IotLink;
  devices?: TillDevices;
  onExitSession: () => void;
}

/** What a till at work may have to ask or tell at any moment about the devices of its location. */
export function TillDeviceDialogs({
  session,
  iot = NO_IOT_LINK,
  devices = NO_DEVICES,
  onExitSession,
}: TillDeviceDialogsProps) {
  const objection = useObjection();
  // The link's own news of a lost claim goes before an objection from the cloud. A handheld
  // ignores both, since it holds no till that it could lose.
  const holder = session.handheld ? null : (iot.claimLost ?? (objection?.kind === 'inUse' ? objection.holder : null));
  const isOver = objection?.kind === 'over';
  // A payment in progress hides the dialogs without settling anything: the objection and the hub
  // question stay where they are, and show afterwards if they still hold. The hub dialogs are
  // silenced by the unfiltered holder, so they give way to a taken till even while its own dialog
  // is hidden.
  const isPaying = useIsGuestPaying();

  return (
    <>
      <TillTakenDialog {...{ session, devices, onExitSession }} holder={isPaying ? null : holder} />
      <HubDialogs {...{ session, iot, devices }} silenced={holder !== null || isOver || isPaying} />
      <PosDialog
        visible={isOver && !isPaying}
        title="Questa cassa non è più disponibile"
        text="È stata tolta dalla sede, o i tuoi permessi sono cambiati. Gli ordini e gli incassi fatti qui restano al sicuro."
        onDismiss={onExitSession}
        actions={<PosButton label="Scegli dove lavorare" color="secondary" onPress={onExitSession} />}
      />
    </>
  );
}

interface TillTakenDialogProps {
  session: TillSession;
  devices: TillDevices;
  /** The device that has this till now. */
  holder: TerminalHolder | null;
  onExitSession: () => void;
}

function TillTakenDialog({ session, devices, holder, onExitSession }: TillTakenDialogProps) {
  const { db } = useTill();
  const [busy, run] = useOneAtATime();
  const [error, setError] = useState<string | null>(null);
  const { locationId, terminalId } = session;
  // The catalogue is read when one of the dependencies changes, not when the catalogue itself
  // does. Either source is enough to make this a fiscal hub: a holder with fiscalHub false still
  // counts as one if the catalogue names this terminal.
  const prompt = useMemo(() => {
    if (!holder) return null;
    // The cloud's word may be older than the catalogue's.
    const fiscalHub = holder.fiscalHub || readLocationHub(db, locationId)?.fiscalHubTerminalId === terminalId;
    return promptForTill(db, session, { ...holder, fiscalHub }, { unnamed: 'Questa cassa' });
  }, [db, session, holder, locationId, terminalId]);

  // The claim must succeed before the objection is settled and the connection resumed. After a
  // failed one the objection stays, so the dialog remains open with the error and the user can try
  // again or leave.
  const takeOver = async () => {
    const outcome = await claimTill(db, { locationId, terminalId, takeOver: true });
    if (outcome.kind !== 'claimed') return setError(TAKE_OVER_FAILED);
    settleObjection();
    devices.iotConnectionManager.resumeAfterClaim();
  };

  // Whoever took the hub has the whole location print there: nobody is invited to take it away again in the middle of service.
  if (prompt && prompt.kind !== 'till') {
    return (
      <PosDialog
        visible
        title={TILL_TAKEN_TITLE}
        text={`Ora la usa ${prompt.device}, e da lì passano tutti gli scontrini della sede. Gli ordini e gli incassi fatti qui restano al sicuro.`}
        onDismiss={onExitSession}
        actions={<PosButton label="Scegli dove lavorare" color="secondary" onPress={onExitSession} />}
      />
    );
  }
  // Reached with a null prompt too, when nobody else holds the till or a guest is paying.
  return (
    <TerminalInUseDialog
      prompt={prompt}
      busy={busy}
      error={error}
      tillTitle={TILL_TAKEN_TITLE}
      onChoose={(choice) => {
        // The error of an earlier try is cleared first, so that it doesn't stand beside a new one
        // that is still running.
        setError(null);
        if (choice === 'cancel') onExitSession();
        else void run(takeOver);
      }}
    />
  );
}

/**
 * TillDeviceDialogs has already filled in the defaults for the link and the devices, hence nothing
 * is optional here.
 */
type HubDialogsProps = Required<Omit<TillDeviceDialogsProps, 'onExitSession'>> & {
  /** Something more pressing is under way. */
  silenced: boolean;
};

function HubDialogs({ session, iot, devices, silenced }: HubDialogsProps) {
  const { db } = useTill();
  // One instance lives as long as this component is mounted, and it keeps the db, session and
  // devices of the first render. Another session needs a new mount to be watched. The instance
  // also remembers the declined silence, which a remount forgets.
  const [transfer] = useState(() => new HubTransfer(db, session, devices));
  const { question, busy, error } = useObserved(transfer.shown);
  const { connectionState, role } = iot;
  // Depends on the two values and not on the link object, so a new object with the same state
  // doesn't run follow again. It must run for every change of them, because follow compares the
  // new role with the one before to notice that the hub has moved away.
  useEffect(() => transfer.follow({ connectionState, role }), [transfer, connectionState, role]);
  // Kept apart from the effect above so that it runs on unmount and not at each change of the
  // link. As a cleanup of that effect, stop would withdraw an open question even when the till
  // remains a connected terminal.
  useEffect(() => () => transfer.stop(), [transfer]);
  const movedTo = useHubMovedTo();
  const acknowledge = () => acknowledgeHubMoved(db);

  // At most one of the two dialogs is visible: the news of a moved hub waits until there is no
  // question. Silencing isn't dismissing, so declinedAt stays untouched and a hidden question can
  // come back.
  return (
    <>
      <PosDialog
        visible={question !== null && !silenced}
        title="Hub non raggiungibile"
        problem={error}
        onDismiss={transfer.dismiss}
        actions={
          <PosButton
            label="Trasferisci l’hub"
            color="secondary"
            disabledReason={busy ? 'Trasferimento in corso…' : null}
            onPress={() => void transfer.confirm()}
          />
        }
        cancel={<PosButton label="Non ora" variant="outlined" color="neutral" onPress={transfer.dismiss} />}
      >
        {question && (
          <Stack gap="md">
            <PosText>
              {question.hubName} (impostata come hub) non è raggiungibile, vuoi trasferire l’hub su questa cassa? Se la{' '}
              {question.hubName} è accesa rischi scontrini doppi.
            </PosText>
            {question.roles.includes(HubRole.OrderTicket) && (
              <PosText weight="medium">
                Attenzione: trasferendo l’hub, le impostazioni delle comande saranno quelle di questa cassa.
              </PosText>
            )}
          </Stack>
        )}
      </PosDialog>
      <PosDialog
        visible={movedTo !== null && !session.handheld && question === null && !silenced}
        title="Hub spostato"
        text={`L’hub è passato a ${movedTo}.`}
        onDismiss={acknowledge}
        actions={<PosButton label="Ho capito" color="secondary" onPress={acknowledge} />}
      />
    </>
  );
}
