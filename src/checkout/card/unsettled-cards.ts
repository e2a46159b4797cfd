import { formatCents } from '../../domain/money/cents';
import { clockTime } from '../../domain/time/clock-time';
import type { UnsettledCharge } from '../../store/payments/unsettled-charge';

/** Why an amount can't be taken yet: a card that was left at the terminal may pay for it at any moment. */
export function cardUnderWayReason(
  charges: readonly UnsettledCharge[],
  { amountCents, remainingCents }: { amountCents: number; remainingCents: number },
): string | null {
  const underWay = charges.filter(({ isUnderWay }) => isUnderWay);
  const cents = underWay.reduce((sum, charge) => sum + charge.amountCents, 0);
  return cents > 0 && amountCents > remainingCents - cents
    ? `Una carta di ${formatCents(cents)} per questo conto è ancora al terminale: aspetta l’esito, o annullala lì.`
    : null;
}

/** What somebody reads before they take money that a guest may have paid already; null when there is nothing to fear. */
export function cardInDoubtNotice(charges: readonly UnsettledCharge[]): string | null {
  const inDoubt = charges.filter(({ isUnderWay }) => !isUnderWay);
  if (inDoubt.length === 0) return null;
  const each = inDoubt.map(({ amountCents, startedAt }) => `${formatCents(amountCents)} delle ${clockTime(startedAt)}`);
  return `Una carta può aver già pagato questo conto (${each.join(', ')}): prima di incassare di’ com’è andata, dagli avvisi in alto.`;
}
