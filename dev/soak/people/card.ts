import {
  dismissUnregisteredCardTx,
  unclearCardTxs,
  unregisteredCardTxs,
} from '../../../src/card/alerts/unregistered-card-txs';
import { answerUnknownCard, askAboutUnknownCard } from '../../../src/card/diagnostics/settle-unknown-card';
import { recordUnregisteredCard } from '../../../src/checkout/card/record-unregistered-card';
import type { Checkout } from '../../../src/checkout/dialog/checkout';
import type { CheckoutStage } from '../../../src/checkout/dialog/checkout-state';
import { houseInstant, houseNow } from '../../../src/store/server-clock';
import type { CardCorner } from '../cards/card-corner';
import type { Dice } from '../clockwork/dice';
import type { RunningApp } from '../till';
import { MINUTE, SECOND } from '../clockwork/timeline';
import { HOUSE } from './menu';

/** What somebody does once they have read what the checkout says. */
const ANSWERS: Partial<Record<CheckoutStage['kind'], (checkout: Checkout, dice: Dice) => void>> = {
  stopped: (checkout) => checkout.close(),
  card_verdict: (checkout) => checkout.close(),
  unreachable: ({ card, close }, dice) => (dice.falls(0.7) ? card.tryAgain() : close()),
};

/** Whoever takes a card waits for the guest and the terminal, mostly. */
export function waitForCard(checkout: Checkout, dice: Dice): void {
  const inAWhile = (deed: () => void) => void setTimeout(deed, dice.between(1, 60) * SECOND);
  if (dice.falls(0.1)) inAWhile(checkout.card.stopWaiting);
  if (dice.falls(0.2)) inAWhile(checkout.leave);
  let read: CheckoutStage | null = null;
  checkout.subscribe(() => {
    const { stage } = checkout.getState();
    const answer = ANSWERS[stage.kind];
    if (stage === read || !answer) return;
    read = stage;
    inAWhile(() => checkout.getState().stage === stage && answer(checkout, dice));
  });
}

interface Desk {
  cards: Pick<CardCorner, 'readSlip'>;
  dice: Dice;
  /** The house is closed: what can't be recorded is given back. */
  isLate: boolean;
  onRecorded(orderId: string): void;
}

/** For some nobody ever finds the time: the till has to go on asking. */
const isLeftLying = ({ id }: { id: string }) => id.endsWith('0');

/** Somebody clears the charges of which the till doesn't know whether they were paid, or for which it has no payment. */
export function settleCharges({ db, checkout }: RunningApp, { cards, dice, isLate, onRecorded }: Desk): void {
  for (const { id, orderId, startedAt } of unclearCardTxs(db).filter((tx) => !isLeftLying(tx))) {
    const slip = cards.readSlip(id);
    const isRecent = Math.abs(houseNow().getTime() - Date.parse(startedAt)) < 3 * MINUTE;
    if (orderId === null || slip === null || (isRecent && !isLate)) continue;
    if (!isLate && dice.falls(0.5)) void askAboutUnknownCard(db, id);
    else answerUnknownCard(db, id, slip === 'approved' ? 'approved' : 'declined');
  }
  for (const { tx } of unregisteredCardTxs(db).filter((charge) => !isLeftLying(charge.tx))) {
    const { ok } = recordUnregisteredCard(db, checkout(), HOUSE, tx.id);
    if (ok) onRecorded(tx.orderId!);
    else if (isLate) dismissUnregisteredCardTx(db, tx.id, houseInstant());
  }
}
