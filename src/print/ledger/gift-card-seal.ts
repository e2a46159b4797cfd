import { openAtRest, sealAtRest } from '../../platform/at-rest/at-rest';
import type { CourtesyCopyPayload } from '../../printers/copies/copy-payload';

// Whoever reads the code of a gift card can spend it. So it waits for its printer under seal, and is forgotten then.

export const sealedCopy = (copy: CourtesyCopyPayload): CourtesyCopyPayload => withCode(copy, sealAtRest)!;

/** Null for a code that can't be read any more: a guest must not get a card that nobody takes. */
export const openedCopy = (copy: CourtesyCopyPayload): CourtesyCopyPayload | null =>
  withCode(copy, (code) => (SEALED.test(code) ? openAtRest(code) : code));

/** Before codes were sealed they stood in the ledger as they are. */
const SEALED = /^[\da-f]{80,}$/;

function withCode(copy: CourtesyCopyPayload, change: (code: string) => string | null): CourtesyCopyPayload | null {
  const { giftCard } = copy;
  if (!giftCard) return copy;
  const code = change(giftCard.code);
  return code === null ? null : { ...copy, giftCard: { ...giftCard, code } };
}

/** The payload of a job that is on paper, as SQL. */
export const WITHOUT_GIFT_CARD = `CASE
  WHEN kind = 'courtesy_copy' AND json_valid(payload) AND json_type(payload, '$.giftCard.code') = 'text'
    THEN json_set(payload, '$.giftCard.code', '')
  ELSE payload END`;
