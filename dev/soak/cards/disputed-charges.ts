import type { LocalDb } from '../../../src/store/local-db';
import type { Cloud } from '../../cloud/cloud';
import type { CardCorner } from './card-corner';

interface ChargeRow {
  id: string;
  state: string;
  amountCents: number;
  isDismissed: number;
}

const chargesOf = (db: LocalDb) =>
  db.all<ChargeRow>(
    'SELECT id, state, amount_cents AS amountCents, record_dismissed_at NOT NULL AS isDismissed FROM card_tx',
  );

/**
 * Where the terminals, the tills' own notes and the cloud tell differently what guests paid by card. What somebody is still
 * asked about, or has given back, needs no payment.
 */
export function disputedCharges(
  cloud: Cloud,
  tills: readonly LocalDb[],
  { terminals }: Pick<CardCorner, 'terminals'>,
  askedAbout: readonly string[],
): string[] {
  const charges = new Map(tills.flatMap(chargesOf).map((charge) => [charge.id, charge]));
  const problems: string[] = [];
  for (const { name, device, slips, oldEntries } of terminals) {
    const txOf = new Map([...slips].map(([txId, place]) => [place, txId]));
    for (const [place, { stan, ends, amountCents }] of device.journal.entries()) {
      const charge = charges.get(txOf.get(place) ?? '');
      const isTaken = ends === 'approved';
      const says = `${name} ${stan}: ${ends} for ${amountCents}`;
      if (!charge) {
        if (place >= oldEntries) problems.push(`${says}, and no till has it`);
      } else if (charge.amountCents !== amountCents) problems.push(`${says}, the till says ${charge.amountCents}`);
      else if (charge.state !== 'unknown' && isTaken !== (charge.state === 'approved'))
        problems.push(`${says}, the till says ${charge.state}`);
    }
  }

  const taken = new Set(
    terminals.flatMap(({ device, slips }) =>
      [...slips].flatMap(([txId, place]) => (device.journal[place ?? -1]?.ends === 'approved' ? txId : [])),
    ),
  );
  for (const { id, state, amountCents, isDismissed } of charges.values()) {
    const payments = cloud.state.payments.where('idempotencyKey', id);
    const paidCents = payments.reduce((sum, payment) => sum + payment.amountCents, 0);
    if (state === 'approved' && !taken.has(id)) problems.push(`${id} was never paid at a terminal`);
    const isOpen = isDismissed || askedAbout.includes(id);
    if (paidCents !== (taken.has(id) && !isOpen ? amountCents : 0))
      problems.push(`${id}: the terminal took ${taken.has(id) ? amountCents : 0}, the cloud has ${paidCents}`);
  }
  return problems;
}
