import type { RemoteLine } from '../../../../../api/operations/works/works';
import { quantityText } from '../../../../../domain/works/quantities';

/** Hours beyond the package that the customer has paid for. */
type Overrun = NonNullable<RemoteLine['hourBankOverrun']>;

export function hourBankOverrunText({ availableHours, billableHours }: Overrun): string {
  const [left, billable] = [quantityText(availableHours), quantityText(billableHours)];
  if (!(Number(availableHours) > 0)) {
    return `Il pacchetto è esaurito: ${billable} ${Number(billableHours) === 1 ? 'ora' : 'ore'} da fatturare`;
  }
  return Number(availableHours) === 1
    ? `Nel pacchetto resta ${left} ora: ${left} inclusa, ${billable} da fatturare`
    : `Nel pacchetto restano ${left} ore: ${left} incluse, ${billable} da fatturare`;
}

export const hourBankOverrunAction = ({ availableHours }: Pick<Overrun, 'availableHours'>): string =>
  Number(availableHours) > 0 ? 'Dividi in due righe' : 'Metti da fatturare';
