import { useState } from 'react';
import { View } from 'react-native';
import { messageOf } from '../../domain/message-of';
import type { HubDeps } from '../../links/hub/hub-deps';
import { log } from '../../platform/log';
import { enqueueUrgentReceiptRequest } from '../../print/fiscal/delivery-reports';
import { isUploadableKind } from '../../print/ledger/ledger-entry';
import type { HubEntry } from '../../print/stack/hub-entry';
import { describeEntry } from '../../print/texts/describe-job';
import { failedReasonText } from '../../print/texts/failed-reason-text';
import { NOT_STORED_TEXT } from '../../print/texts/off-reasons';
import { documentInDoubt } from '../../print/unsettled/document-in-doubt';
import { houseInstant } from '../../store/server-clock';
import { useMovedRowsShield } from '../../ui/kit/double-tap-shield';
import { PosText } from '../../ui/kit/text/pos-text';
import { DetailCard } from '../../ui/pages/detail/detail-card';
import { useOneAtATime } from '../../ui/use-one-at-a-time';
import { useStored } from '../../ui/use-stored';
import { ConfirmDialog } from './confirm-dialog';
import { CONFIRMATIONS, type ConfirmedAction } from './confirmations';
import { DocumentCard } from './document-card';
import { DOCUMENTS_QUEUED_SHOWN, latestFirst, paymentRows } from './document-rows';
import { documentReasonText } from './document-texts';
import { documentRights, offeredActions, ROW_ACTIONS, type RowActionName } from './row-actions';

/** The fiscal documents of this till that aren't through, and what can be done about each. */
export function TabDocuments({ hub }: { hub: HubDeps }) {
  const [asked, setAsked] = useState<{ action: ConfirmedAction; entry: HubEntry } | null>(null);
  const [outcome, setOutcome] = useState<string | null>(null);
  const [busy, run] = useOneAtATime();

  const act = (action: ConfirmedAction, { id, error }: HubEntry, reason: string | null) =>
    run(async () => {
      // Something else may have become of it while the question stood there.
      const now = rows.find(({ entry }) => entry.id === id)?.entry;
      if (now && now.error !== error) return setAsked({ action, entry: now });
      setOutcome(null);
      const told = await CONFIRMATIONS[action]
        .run(hub.receipts, id, reason)
        .then((result) => (result.ok ? result.text : result.error), messageOf);
      setOutcome(`${ROW_ACTIONS[action].label}: ${told}`);
      setAsked(null);
    });

  function start(action: RowActionName, entry: HubEntry): void {
    if (action === 'record') documentInDoubt.set({ entry, mode: 'record' });
    else if (action !== 'urgent') setAsked({ action, entry });
    else setOutcome(expedite(hub, entry) ? null : `${ROW_ACTIONS.urgent.label}: ${NOT_STORED_TEXT}`);
  }

  const rights = documentRights(hub, busy);
  const rows = useStored(() => paymentRows(hub), [hub]);
  const others = useStored(() => hub.ledger.failed().filter(isSheet).sort(latestFirst), [hub]);
  const shieldOf = useMovedRowsShield(rows.map(({ entry }) => entry.id));
  return (
    <>
      <Counts ledger={hub.ledger} />
      <DetailCard>
        {rows.length === 0 && <PosText tone="muted">Nessuno scontrino o annullo in sospeso.</PosText>}
        {rows.map((row, index) => (
          <DocumentCard
            key={row.entry.id}
            shield={shieldOf(row.entry.id)}
            row={row}
            isFirst={index === 0}
            reason={row.status === 'failed' ? documentReasonText(hub, row.entry) : null}
            actions={offeredActions(row, rights)}
            onAct={(action) => start(action, row.entry)}
          />
        ))}
        {outcome !== null && <PosText tone="muted">{outcome}</PosText>}
      </DetailCard>
      {others.length > 0 && (
        <DetailCard title="Altri documenti falliti">
          {others.map((entry) => (
            <View key={entry.id}>
              <PosText weight="medium">{describeEntry(entry, hub.now())}</PosText>
              <PosText variant="caption" tone="muted">
                {failedReasonText(entry.error)}
              </PosText>
            </View>
          ))}
        </DetailCard>
      )}
      {asked && (
        <ConfirmDialog
          {...asked}
          busy={busy}
          onConfirm={(reason) => void act(asked.action, asked.entry, reason)}
          onCancel={() => setAsked(null)}
        />
      )}
    </>
  );
}

const isSheet = ({ kind }: HubEntry) => !isUploadableKind(kind);

function Counts({ ledger }: Pick<HubDeps, 'ledger'>) {
  const { completed, failed, queued, needsCheck } = useStored(ledger.counts, [ledger]);
  return (
    <DetailCard title="Documenti">
      <PosText>{`completati ${completed} · falliti ${failed} · in coda ${queued} · da verificare ${needsCheck}`}</PosText>
      {queued > DOCUMENTS_QUEUED_SHOWN && (
        <PosText variant="caption" tone="muted">
          {`Dei documenti in coda si vedono i ${DOCUMENTS_QUEUED_SHOWN} più recenti.`}
        </PosText>
      )}
    </DetailCard>
  );
}

/** The guest waits for the receipt, whichever till prints it. False when nobody has heard so. */
function expedite({ db, locationId, queue, kick }: HubDeps, { id, subjectId }: HubEntry): boolean {
  const at = houseInstant();
  try {
    // Where it waits here no other till has to hurry, or thinks that it is to print it.
    if (queue.expedite(id, at)) return true;
    enqueueUrgentReceiptRequest(db, subjectId, locationId, at);
    kick?.();
    return true;
  } catch (error) {
    log.error('hub: «mi serve subito» non accodato per il server', subjectId, messageOf(error));
    return false;
  }
}
