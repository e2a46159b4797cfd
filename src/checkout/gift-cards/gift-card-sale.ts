import { callOnce, once } from '../../api/call-once';
import { serverAnswered, type GraphqlExecutor } from '../../api/graphql-executor';
import { PosSellGiftCardDocument } from '../../api/operations/payments/vouchers';
import { parseAmountToCents } from '../../domain/money/typed-number';
import { log } from '../../platform/log';
import { newId } from '../../platform/random/new-id';
import { ledgerEntry } from '../../print/ledger/ledger-reads';
import type { CopyPrinting } from '../../print/sheets/copy-printing';
import { courtesyCopyKey } from '../../printers/copies/copy-payload';
import { readEmitterHeader } from '../../store/catalogue/readers/receipts';
import { onceDiskIsWell } from '../../store/db/once-disk-is-well';
import type { LocalDb } from '../../store/local-db';
import { houseInstant } from '../../store/server-clock';
import { Observed } from '../../platform/observed';
import { loyaltyErrorText } from '../loyalty/loyalty-error-text';
import { OFFLINE_REASON } from '../loyalty/online-block';
import type { GiftCardWish } from './gift-card-wish';
import { receiptFailure } from './receipt-outcome';
import { forgetUnfinishedSale, noteUnfinishedSale, readUnfinishedSale } from './unfinished-sale';

export interface GiftCardSaleState extends GiftCardWish {
  isBusy: boolean;
  errorText: string | null;
  /** Nobody knows whether the card was sold: until the cloud says so, nothing about it changes. */
  isInDoubt: boolean;
  /** A card whose receipt didn't come out: its code has to be written down. */
  sold: { code: string; expiresAt: string; notice: string } | null;
}

const NEW: GiftCardSaleState = {
  amountCents: 5000,
  typedAmount: '',
  method: 'cash',
  email: '',
  isBusy: false,
  errorText: null,
  isInDoubt: false,
  sold: null,
};

const IN_DOUBT =
  'Il server non ha risposto: la gift card può essere già stata venduta. Riprova da qui: non se ne vende un’altra.';

/** What the card is worth; null while no amount was typed. */
export function giftCardCents({ amountCents, typedAmount }: GiftCardSaleState): number | null {
  if (amountCents !== 'other') return amountCents;
  const typed = parseAmountToCents(typedAmount);
  return typed.ok ? typed.cents : null;
}

/** Why nothing can be sold now, or null. */
export function saleBlock(state: GiftCardSaleState, online: boolean): string | null {
  if (!online) return OFFLINE_REASON;
  if (giftCardCents(state) === null) return 'Batti un importo.';
  return state.isBusy ? 'Sto vendendo la gift card…' : null;
}

export interface GiftCardCounter {
  db: LocalDb;
  locationId: string;
  locationName: string;
  executor: GraphqlExecutor;
  printing: Pick<CopyPrinting, 'printCopy'>;
  sleep(ms: number): Promise<void>;
}

/** The sale of one gift card, which the cloud makes. It stands beside the drawing, so that two fast taps sell one card. */
export class GiftCardSale {
  readonly state: Observed<GiftCardSaleState>;
  private readonly db: LocalDb;
  private commandId: string;

  /** Goes on with a sale that the till went dark in. */
  constructor(db: LocalDb) {
    const left = readUnfinishedSale(db);
    this.db = db;
    this.commandId = left?.commandId ?? newId();
    this.state = new Observed(left ? { ...NEW, ...left.sale, isInDoubt: true, errorText: IN_DOUBT } : NEW);
  }

  readonly edit = (changes: Partial<GiftCardWish>) => {
    if (!this.state.get().isInDoubt) this.state.patch(changes);
  };

  private startOver(): void {
    this.forget();
    this.commandId = newId();
    this.state.set(NEW);
  }

  private forget(): void {
    void onceDiskIsWell(() => forgetUnfinishedSale(this.db));
  }

  /**
   * Forgets everything, but not a sale that nobody is sure of: the next to come here would sell another card. While a card is
   * being sold the answer is false.
   */
  readonly leave = (): boolean => {
    const { isBusy, isInDoubt } = this.state.get();
    if (isBusy) return false;
    if (!isInDoubt) this.startOver();
    return true;
  };

  /** Answers whether the card is sold and its receipt printed, so that there is nothing more to show. */
  async sell(counter: GiftCardCounter): Promise<boolean> {
    const state = this.state.get();
    const amountCents = giftCardCents(state);
    if (saleBlock(state, true) !== null || amountCents === null) return false;
    this.state.patch({ isBusy: true, errorText: null });
    const buyerEmail = state.email.trim();
    const input = { locationId: counter.locationId, amountCents, method: state.method };
    try {
      noteUnfinishedSale(this.db, { commandId: this.commandId, sale: state });
    } catch (error) {
      this.state.patch({ isBusy: false, errorText: loyaltyErrorText(error) });
      return false;
    }
    try {
      const variables = { input: { ...input, ...(buyerEmail && { buyerEmail }) } };
      const { sellGiftCard } = await callOnce(
        counter.executor,
        PosSellGiftCardDocument,
        variables,
        once(this.commandId),
      );
      return await this.handOver(counter, { ...sellGiftCard, amountCents });
    } catch (error) {
      const isInDoubt = !serverAnswered(error);
      if (!isInDoubt) this.forget();
      this.state.patch({ isBusy: false, isInDoubt, errorText: isInDoubt ? IN_DOUBT : loyaltyErrorText(error) });
      return false;
    }
  }

  private async handOver(counter: GiftCardCounter, card: SoldCard): Promise<boolean> {
    const { code, expiresAt } = card;
    const failure = await printReceipt(counter, card).catch((error: unknown) => {
      log.error('gift card: ricevuta non seguita fino alla stampa', error);
      return 'stampa non riuscita';
    });
    if (failure === null) {
      this.startOver();
      return true;
    }
    log.warn('gift card: ricevuta non stampata', failure);
    const notice = `La ricevuta non è uscita: ${failure}. Scrivi il codice a mano.`;
    this.state.patch({ isBusy: false, isInDoubt: false, sold: { code, expiresAt, notice } });
    return false;
  }
}

interface SoldCard {
  id: string;
  code: string;
  expiresAt: string;
  amountCents: number;
}

async function printReceipt(counter: GiftCardCounter, { id, code, expiresAt, amountCents }: SoldCard) {
  const { db, locationId, locationName, printing, sleep } = counter;
  const at = houseInstant();
  return receiptFailure({
    print: () =>
      printing.printCopy({
        kind: 'gift_card',
        subjectId: id,
        at,
        locationName,
        lines: [],
        totalCents: amountCents,
        serverPaymentId: null,
        emitter: readEmitterHeader(db, locationId),
        giftCard: { code, expiresAt },
      }),
    readCopy: () => ledgerEntry(db, courtesyCopyKey('gift_card', id, at)),
    sleep,
  });
}
