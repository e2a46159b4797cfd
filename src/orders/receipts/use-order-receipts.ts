import { useEffect, useEffectEvent, useRef, useState, useSyncExternalStore } from 'react';
import { graphqlExecutor } from '../../api/execute-graphql';
import { GraphqlRequestError } from '../../api/graphql-executor';
import { receiptVoidState, type ReceiptVoidState } from '../../domain/documents/receipt-void';
import { messageOf } from '../../domain/message-of';
import { log } from '../../platform/log';
import { hasPermission } from '../../store/permissions/active-permissions';
import { documentErrorText } from '../../sync/refusals/document-error-text';
import { useTill } from '../../ui/navigation/till';
import { useRemoteQuery } from '../../ui/remote/use-remote-query';
import { useStored } from '../../ui/use-stored';
import { noteAskedVoid } from './asked-voids';
import { isVoidOver, readOrderReceipts, type OrderReceiptRow } from './order-receipts';
import { VOID_FAILURE_TEXTS, voidReceipt, type VoidOutcome } from './void-receipt';

export interface OrderReceipts {
  /** Null until they are read. */
  rows: readonly OrderReceiptRow[] | null;
  error: string | null;
  reload: () => void;
  online: boolean;
  permitted: boolean;
  /** The receipt whose void is to be confirmed. */
  asking: OrderReceiptRow | null;
  busy: boolean;
  ask: (row: OrderReceiptRow | null) => void;
  confirm: (row: OrderReceiptRow) => Promise<void>;
  stateOf: (row: OrderReceiptRow) => ReceiptVoidState;
}

/** What was done about the receipts of one reading. The next reading knows better, and starts without it but for the question. */
interface Voids {
  rows: readonly OrderReceiptRow[] | null;
  asking: OrderReceiptRow | null;
  error: string | null;
  busy: boolean;
  outcomes: ReadonlyMap<string, VoidOutcome>;
}

const NO_OUTCOMES: Voids['outcomes'] = new Map();

function loadErrorText(error: unknown): string {
  return error instanceof GraphqlRequestError && error.code === 'PERMISSION_DENIED'
    ? 'Non hai il permesso di vedere gli scontrini di questo ordine.'
    : `Non riesco a leggere gli scontrini di questo ordine. ${documentErrorText(error)}`;
}

const LOOK_AGAIN_MS = 4000;

/** Tells when a printer has done with some of the voids that it was asked for. */
export function useVoidsUnderWay(
  locationId: string,
  paymentIds: readonly string[],
  onOver: (paymentIds: readonly string[]) => void,
): void {
  const over = useEffectEvent(onOver);
  const waitedFor = paymentIds.join(' ');
  useEffect(() => {
    if (waitedFor === '') return;
    let next: ReturnType<typeof setTimeout> | undefined;
    let isShown = true;
    const look = async () => {
      const ids = waitedFor.split(' ');
      const areOver = await Promise.all(
        ids.map((id) => isVoidOver(graphqlExecutor, locationId, id).catch(() => false)),
      );
      if (!isShown) return;
      const done = ids.filter((_id, place) => areOver[place]);
      if (done.length > 0) over(done);
      next = setTimeout(() => void look(), LOOK_AGAIN_MS);
    };
    next = setTimeout(() => void look(), LOOK_AGAIN_MS);
    return () => {
      isShown = false;
      clearTimeout(next);
    };
  }, [locationId, waitedFor]);
}

/**
 * The receipts of an order, read while `isWanted`. A `blockedReason` keeps those that could be voided from it. `onVoided` is
 * called when one of them isn't valid any more.
 */
export function useOrderReceipts(
  orderId: string,
  isWanted: boolean,
  blockedReason?: string,
  onVoided?: () => void,
): OrderReceipts {
  const { engine, locationId } = useTill();
  const online = useSyncExternalStore(engine.subscribe, () => engine.status().online);
  const permitted = useStored((db) => hasPermission(db, locationId, 'fiscalDocument.void'), [locationId]);
  const { state, refetch } = useRemoteQuery(isWanted ? `${locationId} ${orderId}` : null, async () => {
    try {
      return await readOrderReceipts(graphqlExecutor, locationId, orderId);
    } catch (error) {
      log.warn('scontrini: lettura non riuscita', messageOf(error));
      throw error;
    }
  });
  const rows = state.status === 'ready' ? state.data : null;

  const isSending = useRef(false);
  const [lastVoids, setVoids] = useState<Voids | null>(null);
  const asked = rows?.find(({ paymentId }) => paymentId === lastVoids?.asking?.paymentId) ?? null;
  const fresh: Voids = { rows, asking: asked, error: null, busy: false, outcomes: NO_OUTCOMES };
  const voids = lastVoids?.rows === rows ? lastVoids : fresh;

  async function confirm({ paymentId }: OrderReceiptRow): Promise<void> {
    if (isSending.current) return;
    isSending.current = true;
    setVoids({ ...voids, busy: true, error: null });
    const outcome = await voidReceipt(graphqlExecutor, locationId, paymentId);
    isSending.current = false;
    if (outcome === 'requested') noteAskedVoid(paymentId);
    setVoids((now) => {
      if (now?.rows !== rows) return now;
      const outcomes = new Map(now.outcomes).set(paymentId, outcome);
      if (outcome !== 'requested') return { ...now, outcomes, busy: false, error: VOID_FAILURE_TEXTS[outcome] };
      const asking = now.asking?.paymentId === paymentId ? null : now.asking;
      return { ...now, outcomes, busy: false, asking };
    });
  }

  function stateOf(row: OrderReceiptRow): ReceiptVoidState {
    const outcome = voids.outcomes.get(row.paymentId);
    const voidRequested = row.voidRequested || outcome === 'requested';
    const state = receiptVoidState({ ...row, voidRequested }, { permitted, online });
    const reason = outcome === 'unanswered' ? VOID_FAILURE_TEXTS.unanswered : blockedReason;
    return state.kind === 'can-void' && reason ? { kind: 'blocked', reason } : state;
  }

  const underWay = (rows ?? []).filter((row) => stateOf(row).kind === 'requested').map(({ paymentId }) => paymentId);
  useVoidsUnderWay(locationId, underWay, () => {
    void refetch();
    onVoided?.();
  });

  return {
    rows,
    error: voids.error ?? (state.status === 'error' ? loadErrorText(state.error) : null),
    reload: () => void refetch(),
    online,
    permitted,
    asking: isWanted ? voids.asking : null,
    busy: voids.busy,
    ask: (asking) => setVoids({ ...voids, asking, error: null }),
    confirm,
    stateOf,
  };
}
