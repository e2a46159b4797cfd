import type { DeviceIssueReport } from '../api/operations/tills/device-issues';
import { clockTime } from '../domain/time/clock-time';

export function issueBadgeText(count: number): string | null {
  if (count <= 0) return null;
  return `⚠️ ${count === 1 ? '1 anomalia — tocca per vederla' : `${count} anomalie — tocca per vederle`}`;
}

export const resolveAllQuestion = (count: number): string =>
  count === 1
    ? 'Chiudere l’anomalia aperta di questa cassa?'
    : `Chiudere tutte le ${count} anomalie aperte di questa cassa?`;

export const notYetToldText = (count: number): string =>
  count === 1
    ? '1 anomalia non è ancora arrivata al server: compare qui al prossimo invio.'
    : `${count} anomalie non sono ancora arrivate al server: compaiono qui al prossimo invio.`;

/** "07/03 09:05 · ordine 12 · €14,00 · payment_not_recorded" */
export function issueDetails({ occurredAt, params, code }: DeviceIssueReport): string {
  const valueOf = (key: string) => params.find((param) => param.key === key)?.value;
  const orderNumber = valueOf('orderNumber');
  return [dayAndTime(occurredAt), orderNumber && `ordine ${orderNumber}`, valueOf('amount'), code]
    .filter(Boolean)
    .join(' · ');
}

function dayAndTime(instant: string): string {
  const date = new Date(instant);
  const [day, month] = [date.getDate(), date.getMonth() + 1].map((part) => String(part).padStart(2, '0'));
  const time = clockTime(instant);
  return time && `${day}/${month} ${time}`;
}
