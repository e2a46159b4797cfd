import { graphqlExecutor } from '../../../src/api/execute-graphql';
import { Checkout } from '../../../src/checkout/dialog/checkout';
import type { CheckoutView } from '../../../src/checkout/dialog/checkout-view';
import { upsertLocalCustomerFields } from '../../../src/store/customers/customers';
import { giveBack } from '../books/given-back';
import type { Dice } from '../clockwork/dice';
import { MINUTE } from '../clockwork/timeline';
import { waitForCard } from '../people/card';
import { someShare } from '../people/checkout';
import { HOUSE } from '../people/menu';
import type { RunningApp } from '../till';
import type { Notebook, Party } from './notebook';

/** Known in the cloud, with all that an invoice wants. */
const COMPANY = 'cliente-13';
export const GIFT_CARD = 'REGA00000001';

/** Ways to pay that the guests ask for, and what is pressed for them. */
const WISHES: Readonly<Record<string, (checkout: Checkout) => void>> = {
  cash: (checkout) => checkout.pickMethod('cash'),
  card: (checkout) => checkout.pickMethod('card'),
  debit: (checkout) => checkout.pickMethod('debit'),
  cheque: (checkout) => {
    checkout.pickCustomer(COMPANY);
    checkout.pickMethod('checks');
  },
  transfer: (checkout) => {
    checkout.pickCustomer(COMPANY);
    checkout.pickMethod('bankTransfer');
  },
  invoicedLater: (checkout) => {
    checkout.pickCustomer(COMPANY);
    checkout.pickDocument('receipt');
    checkout.pickMethod('fatturaASeguire');
  },
  giftCard: (checkout) => checkout.editGiftCard({ isChosen: true, code: GIFT_CARD }),
};

interface Visit {
  app: RunningApp;
  party: Party;
  notebook: Notebook;
  dice: Dice;
}

/** Somebody of the party comes to this till to pay. Answers whether they did, or whether there was nothing to pay. */
export function comeToPay(visit: Visit, wish?: keyof typeof WISHES): boolean {
  const { app, party, notebook, dice } = visit;
  const onChanged = () => app.engine.kick();
  const register = { onClose() {}, onChanged, onPrebillDiscard() {} };
  const place = { db: app.db, locationId: HOUSE, services: app.checkout(), ...register };
  const checkout = new Checkout({ orderId: party.orderId, quick: null }, place);
  if (checkout.view().bill.isPaid) return leave(visit, checkout);

  const dueCents = notebook.dueFrom(party);
  if (dueCents <= 0) return false;
  knowCompany(app);
  WISHES[wish ?? dice.oneOf(Object.keys(WISHES))]!(checkout);
  agreeOnAmount(visit, checkout, dueCents);
  const seen = checkout.view();
  return isRight(seen, dueCents) && pay(visit, checkout, seen);
}

/** Some of the bill or all of it. They know what they owe, and the till may not have heard of everything. */
function agreeOnAmount({ party, notebook, dice }: Visit, checkout: Checkout, dueCents: number): void {
  if (dice.falls(0.6)) checkout.editAmount(() => someShare(dice, checkout.view()));
  const { mode, items } = checkout.view().values;
  const isTheirs = mode !== 'items' || notebook.areTheirs(party, items);
  if (isTheirs && isRight(checkout.view(), dueCents)) return;
  checkout.editAmount(() => ({ mode: 'full' }));
  if (isRight(checkout.view(), dueCents)) return;
  checkout.editAmount(() => ({ mode: 'custom', amountInput: (dueCents / 100).toFixed(2) }));
}

const isRight = ({ amountCents, reason, amountReason, giftCard }: CheckoutView, dueCents: number): boolean =>
  (giftCard?.isChosen ? amountReason : reason) === null && amountCents > 0 && amountCents <= dueCents;

function pay({ party, dice }: Visit, checkout: Checkout, seen: CheckoutView): boolean {
  if (seen.giftCard?.isChosen) return payByGiftCard(checkout, seen, party);
  checkout.confirm(seen);
  const { stage, errorText } = checkout.getState();
  if (stage.kind === 'card') payByCard(checkout, party, dice);
  else if (stage.kind === 'stopped' || errorText !== null) throw new Error(`Took nothing: ${JSON.stringify(stage)}`);
  else if (seen.form!.method !== 'fatturaASeguire') party.notesCents += seen.amountCents;
  return true;
}

/** Nobody else pays their share while whoever serves them may still try a silent terminal again. */
function payByCard(checkout: Checkout, party: Party, dice: Dice): void {
  waitForCard(checkout, dice);
  checkout.subscribe(() => {
    const { stage } = checkout.getState();
    party.isWaiting = stage.kind === 'unreachable';
    if (party.isWaiting) setTimeout(() => checkout.getState().stage === stage && (party.isWaiting = false), MINUTE);
  });
}

function payByGiftCard(checkout: Checkout, seen: CheckoutView, party: Party): boolean {
  if (seen.giftCard!.offReason !== null) return false;
  party.isWaiting = true;
  void checkout.payByGiftCard(graphqlExecutor, seen, seen.amountCents).finally(() => (party.isWaiting = false));
  return true;
}

/** Nothing is due by what this till knows. Nobody gives money back before every till has told what it took. */
function leave({ app, party, notebook }: Visit, checkout: Checkout): boolean {
  const { bill } = checkout.view();
  // Whoever reads that their invoice will be too high has it put right.
  const excessCents = bill.overpaidCents + bill.overInvoicedCents;
  const isSure = notebook.isHeardOf(party, app.name) && notebook.dueFrom(party) === -excessCents;
  if (!bill.isOpen || !isSure) return false;
  checkout.closeBill(bill);
  party.givenBackCents += excessCents;
  giveBack(party.orderId, excessCents);
  return true;
}

function knowCompany({ db }: RunningApp): void {
  const address = { legalStreet: 'Via Roma', legalPostalCode: '16121', legalCity: 'Genova', legalProvince: 'GE' };
  const fields = { companyName: 'Studio Legale Ghiglione', vatNumber: 'IT03456780992', sdiRecipientCode: 'M5UXCR1' };
  const customer = { id: COMPANY, locationId: HOUSE, origin: 'device', kind: 'fiscal' } as const;
  upsertLocalCustomerFields(db, { ...customer, fields: { ...fields, ...address } });
}
