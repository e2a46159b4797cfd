import { guestOf } from '../../card/alerts/charged-guest';
import type { Trouble } from '../../domain/troubles/trouble';
import type { LocalDb } from '../../store/local-db';
import { resolveOrderId } from '../../store/orders/work-order';
import type { DeviceIssueReport } from '../../api/operations/tills/device-issues';

type Told = Pick<DeviceIssueReport, 'id' | 'kind' | 'code' | 'params'>;

/** Where the payment was recorded first, everybody knows it; unless the till went dark before the terminal had the amount. */
const isRecorded = (code: string, paymentId: string | undefined) =>
  paymentId !== undefined && code !== 'app_closed_while_terminal_working';

const NOT_RECORDED = ['payment_not_recorded', 'payment_charged_not_recorded'];

/** Money that may have been taken for an order, and that its bill doesn't show: by the issues of whatever device. */
export function paymentTroubles(db: LocalDb, issues: readonly Told[]): Trouble[] {
  return issues.flatMap(({ id, kind, code, params }) => {
    const said: Partial<Record<string, string>> = Object.fromEntries(params.map(({ key, value }) => [key, value]));
    const { orderId: askedId, amount, paymentId, method, till } = said;
    const isCard = kind === 'card_unresolved' && code !== 'card_reversal_outcome_unknown';
    if (!askedId || isRecorded(code, paymentId) || (!isCard && !NOT_RECORDED.includes(code))) return [];
    const orderId = resolveOrderId(db, askedId) ?? askedId;
    const what = method === undefined || code === 'payment_charged_not_recorded' ? 'una carta' : 'un incasso';
    const asking = till ? `di «${till}»` : 'della cassa che l’ha preso';
    const why = `Prima di incassare di’ com’è andata, dagli avvisi ${asking}.`;
    const amountCents = amount === undefined ? null : Number(amount.replace(/\D/g, ''));
    const guest = guestOf(db, orderId) ?? 'Un altro ordine';
    return { kind: 'payment', id, orderId, guest, amountCents, what, why, concerns: null };
  });
}
