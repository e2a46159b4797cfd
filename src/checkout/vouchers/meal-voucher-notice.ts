import { instantToWallClock } from '../../domain/time/wall-clock';
import type { MealVoucherOutcome } from './meal-voucher';

export interface VoucherNotice {
  title: string;
  detail: string;
}

type Kind = MealVoucherOutcome['kind'];
type OutcomeOf<K extends Kind> = Extract<MealVoucherOutcome, { kind: K }>;

const notice = (title: string, detail: string) => (): VoucherNotice => ({ title, detail });

const NOTICES: { [K in Kind]: (outcome: OutcomeOf<K>) => VoucherNotice } = {
  valid: ({ programName, position, ofCount }) => ({
    title: 'Buono pasto valido',
    detail: position === null || ofCount === null ? programName : `${programName}: buono ${position} di ${ofCount}`,
  }),
  used({ usedAt, terminalName }) {
    const at = inRome(usedAt);
    const when = at ? `Usato il ${at.day}/${at.month} alle ${at.time}` : 'Questo buono è già stato usato';
    return { title: 'Buono già usato', detail: `${when}${terminalName === null ? '' : `, alla ${terminalName}`}.` };
  },
  expired({ expiresAt }) {
    // What expires at midnight was good until the day before.
    const last = inRome(expiresAt && Date.parse(expiresAt) - 1);
    const detail = last ? `Valeva fino al ${last.day}/${last.month}/${last.year}.` : 'Non si può più usare.';
    return { title: 'Buono scaduto', detail };
  },
  unknown: notice('Buono non riconosciuto', 'Non è di questo locale, oppure il codice è sbagliato.'),
  revoked: notice('Buono annullato', 'Questo buono non si può più usare.'),
  other_location: notice('Buono di un altro locale', 'Qui non si può usare.'),
  gift_card: notice('Questa è una gift card', 'Non è un buono pasto: si usa dal pagamento dell’ordine.'),
  offline: notice('Serve la connessione', 'Senza rete non si può verificare il buono.'),
  timeout: notice(
    'Il server non ha risposto in tempo',
    'Inquadra di nuovo il buono: se risulta già usato, l’uso era andato a buon fine.',
  ),
  failed: notice('Non è stato possibile verificare il buono', 'Riprova a inquadrarlo.'),
};

export const mealVoucherNotice = (outcome: MealVoucherOutcome): VoucherNotice =>
  (NOTICES[outcome.kind] as (of: MealVoucherOutcome) => VoucherNotice)(outcome);

/** The vouchers are good by the clocks of the country, wherever the till thinks it stands. */
function inRome(instant: string | number | null) {
  const [date = '', time = ''] = instantToWallClock(instant, 'Europe/Rome').split('T');
  const [year, month, day] = date.split('-');
  return time === '' ? null : { year, month, day, time };
}
