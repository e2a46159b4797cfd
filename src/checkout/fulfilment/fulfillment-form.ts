import type { GraphqlExecutor } from '../../api/graphql-executor';
import { joined } from '../../domain/joined';
import { messageOf } from '../../domain/message-of';
import { log } from '../../platform/log';
import { syncAddresses, syncContacts, syncDeliveryZones } from '../../store/catalogue/syncs/sync-lists';
import type { CustomerFields } from '../../store/customers/customer-fields';
import type { LocalDb } from '../../store/local-db';
import { readOrder, resolveOrderId, type WorkOrder } from '../../store/orders/work-order';
import { currentCustomerId } from '../../sync/cloud-ids/customer-renames';
import { doSetOrderDelivery } from '../../sync/gestures/fulfilment/delivery';
import { doSetOrderPickup } from '../../sync/gestures/fulfilment/order-customer';
import { RefusedGestureError } from '../../sync/gestures/refused-gesture';
import { ruleText } from '../../sync/refusals/rule-text';
import { Observed } from '../../platform/observed';
import { draftOf, NO_ADDRESS, withNews, type AddressText, type FulfillmentDraft } from './fulfillment-draft';
import {
  fulfillmentFacts,
  houseClock,
  readKnownCustomer,
  type FulfillmentFacts,
  type KnownCustomer,
  type ShownAddress,
} from './fulfillment-facts';
import {
  deliveryDataOf,
  destinationOf,
  namedAsSearched,
  pickupDataOf,
  trimmedOrNull,
  type Destination,
} from './order-data';
import { givenPhoneOf, recipientPhone } from './recipient-phone';
import { scheduledAtOf } from './time/schedule';

/** Another record is another opening, and starts afresh. */
export interface FulfillmentOpened {
  /** Somebody who is to get the order, when that was found out elsewhere. */
  customerId: string | null;
  /** Stands on top. */
  notice: string | null;
}

/** What the window needs of the register around it. */
export interface FulfillmentHost {
  db: LocalDb;
  order: WorkOrder;
  totalCents: number;
  /** The order to write on: somebody who calls gets theirs with the first thing that there is to keep. */
  orderToFill(): string | null;
  /** Commands are waiting to leave. */
  onQueued(): void;
  onSaved(): void;
}

export interface EditedCustomer {
  fields: CustomerFields;
  isCompany: boolean;
  phone: string;
  /** As they were when the correction began. */
  known: KnownCustomer;
}

export interface FulfillmentState {
  page: 'editAddress' | 'editCustomer' | 'main' | 'newAddress' | 'newCustomer';
  draft: FulfillmentDraft;
  error: string | null;
  newCustomer: { firstName: string; lastName: string; phone: string };
  /** What was typed for a new customer and isn't whole yet goes on as their new address; nobody else gets it. */
  newAddress: AddressText;
  editedAddress: { shown: ShownAddress; text: AddressText } | null;
  editedCustomer: EditedCustomer | null;
}

export const PICK_ADDRESS = 'Scegli un indirizzo del cliente, o creane uno nuovo.';

/** Who gets an order that leaves the house, how and when: what was typed, until it is saved. */
export class FulfillmentForm {
  readonly opened: FulfillmentOpened;
  readonly state: Observed<FulfillmentState>;
  host: FulfillmentHost;
  /** What the order said when somebody began. */
  private begun: FulfillmentDraft;
  private searched = '';

  constructor(opened: FulfillmentOpened, host: FulfillmentHost) {
    const { order } = host;
    this.opened = opened;
    this.host = host;
    this.begun = this.stored();
    this.state = new Observed<FulfillmentState>({
      page: 'main',
      draft: this.begun,
      error: null,
      newCustomer: { firstName: '', lastName: '', phone: '' },
      newAddress: NO_ADDRESS,
      editedAddress: null,
      editedCustomer: null,
    });
    const isAnother = opened.customerId !== (order.customerId && currentCustomerId(order.customerId));
    if (opened.customerId !== null && isAnother) this.pickCustomer(opened.customerId);
  }

  /** The register was drawn again, and the order may have another id now. */
  readonly serve = (host: FulfillmentHost): void => {
    this.host = host;
  };

  set(changes: Partial<FulfillmentState>): void {
    this.state.patch(changes);
  }

  readonly edit = (changes: Partial<FulfillmentDraft>): void =>
    this.set({ draft: { ...this.state.get().draft, ...changes } });

  readonly search = (text: string): void => void (this.searched = text);

  private get named(): FulfillmentDraft {
    return namedAsSearched(this.state.get().draft, this.searched);
  }

  /** As it is stored now: the cloud may rename it between two taps. */
  private get order(): WorkOrder {
    const { db, order } = this.host;
    return readOrder(db, resolveOrderId(db, order.id) ?? order.id) ?? order;
  }

  private stored(): FulfillmentDraft {
    const { db } = this.host;
    const { order } = this;
    const { timeZone, now } = houseClock(db, order.locationId);
    return draftOf(order, givenPhoneOf(db, order), timeZone, now);
  }

  readonly facts = (): FulfillmentFacts => {
    const { db, totalCents } = this.host;
    return fulfillmentFacts(db, this.order, totalCents, this.state.get().draft);
  };

  /** Other tills write customers down too, and zones reach a till only from here. */
  readonly refreshLists = (cloud: GraphqlExecutor): void => {
    const { db, order } = this.host;
    for (const sync of [syncContacts, syncAddresses, syncDeliveryZones]) {
      sync(cloud, db, order.locationId).then(
        () => this.set({}),
        (error: unknown) => log.error('evasione: catalogo non aggiornato dal server', messageOf(error)),
      );
    }
  };

  /** Null takes the customer off; their name and number stay, to be corrected by hand. */
  readonly pickCustomer = (customerId: string | null): void => {
    const { db, order } = this.host;
    const { draft } = this.state.get();
    const named = readKnownCustomer(db, order.locationId, customerId ?? draft.customerId);
    const customerName = named?.label ?? draft.customerName;
    const customerPhone = named
      ? (recipientPhone(named.numbers, draft.customerPhone, draft.givenPhone) ?? '')
      : draft.customerPhone;
    this.set({
      draft: { ...draft, customerId, addressId: null, customerName, customerPhone },
      newAddress: NO_ADDRESS,
    });
  };

  /** What was missing there is nothing to the order. */
  readonly back = (): void => this.set({ page: 'main', error: null });

  /** Writes something, and goes on only when that worked. */
  attempt(failure: { logged: string; told: string }, write: () => void): boolean {
    try {
      write();
    } catch (error) {
      log.error(failure.logged, error);
      this.set({ error: error instanceof RefusedGestureError ? ruleText(error.rule) : failure.told });
      return false;
    }
    this.set({ error: null });
    return true;
  }

  private takeNews(): void {
    const { begun } = this;
    // Another till may have changed the order since.
    this.begun = this.stored();
    this.edit(withNews(this.state.get().draft, begun, this.begun));
  }

  readonly save = (): void => {
    this.takeNews();
    const { draft } = this.state.get();
    if (draft.scheduleMode === 'scheduled' && draft.scheduleSlot === null) {
      return this.set({ error: 'Scegli un orario, o passa ad «Appena possibile».' });
    }
    const destination = this.destination();
    if (!destination.ok) return this.set({ error: PICK_ADDRESS });
    if (this.write(destination.data)) this.host.onSaved();
  };

  /** Another order takes the place of this one: what was typed stays with it, whole or not. False when that failed. */
  readonly keep = (): boolean => {
    const { draft, page, newCustomer } = this.state.get();
    if (page === 'newCustomer' && draft.customerId === null) {
      const customerName = joined(' ', newCustomer.firstName.trim(), newCustomer.lastName.trim());
      this.edit({
        ...(customerName && { customerName }),
        ...(newCustomer.phone && { customerPhone: newCustomer.phone }),
      });
    }
    if (isSame(this.named, this.begun)) return true;
    this.takeNews();
    const destination = this.destination();
    const { customerId } = this.state.get().draft;
    const isHis = customerId === this.begun.customerId;
    const isKept = this.write(destination.ok ? destination.data : destinationOf(isHis ? this.order : null));
    if (isKept) this.begun = this.named;
    return isKept;
  };

  private destination() {
    const { draft } = this.state.get();
    const { customer, address, isDelivery } = this.facts();
    const { addressId, street, houseNumber, postalCode, city, province } = draft;
    if (!isDelivery) return { ok: true, data: null } as const;
    return deliveryDataOf(customer !== null, address, {
      addressId,
      street: trimmedOrNull(street),
      houseNumber: trimmedOrNull(houseNumber),
      postalCode: trimmedOrNull(postalCode),
      city: trimmedOrNull(city),
      province: trimmedOrNull(province),
    });
  }

  private write(destination: Destination | null): boolean {
    const { db } = this.host;
    const draft = this.named;
    const { customer, phone, clock, isZoneLocked } = this.facts();
    const recipient = pickupDataOf(customer && { name: customer.label, phone: trimmedOrNull(phone ?? '') }, {
      customerName: trimmedOrNull(draft.customerName),
      customerPhone: trimmedOrNull(draft.customerPhone),
    });
    const { scheduledAt, deliveryZoneId, locationId } = this.order;
    return this.attempt(NOT_SAVED, () => {
      const orderId = this.host.orderToFill();
      if (orderId === null) throw new Error('No order to write on');
      const on = { orderId, locationId };
      // Together, or one customer's order would leave for the door of the one before.
      db.transaction(() => {
        doSetOrderPickup(db, {
          ...on,
          ...recipient,
          customerId: draft.customerId && currentCustomerId(draft.customerId),
          scheduledAt: scheduledAtOf(draft, scheduledAt, clock.timeZone),
        });
        if (destination === null) return;
        doSetOrderDelivery(db, {
          ...on,
          ...destination,
          notes: trimmedOrNull(draft.notes),
          // The guest may have paid since the zone was chosen.
          deliveryZoneId: isZoneLocked ? deliveryZoneId : draft.deliveryZoneId,
        });
      });
    });
  }
}

const isSame = (one: FulfillmentDraft, other: FulfillmentDraft) => JSON.stringify(one) === JSON.stringify(other);

const NOT_SAVED = {
  logged: 'evasione: non salvata',
  told: 'Non è stato possibile salvare su questa cassa: riprova.',
};
