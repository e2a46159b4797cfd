import type { Cloud } from '../../cloud/cloud';
import { HOUSE_CLOCK, MINUTE } from '../clockwork/timeline';
import type { Opening } from '../lines/weather';
import { HOUSE } from './menu';

interface Desk extends Pick<Opening, 'dice'> {
  cloud: Cloud;
}

/** Changes something, and answers how it is put back. Null when there is nothing to change. */
type Change = (desk: Desk) => (() => void) | null;

const CHANGES: readonly Change[] = [
  function takeOffMenu({ cloud: { state }, dice }) {
    const product = dice.oneOf([...state.products].filter(({ type }) => type === 'standard'));
    state.products.put({ ...product, status: 'disabled' });
    return () => state.products.put(product);
  },
  function changePrice({ cloud: { state }, dice }) {
    const product = dice.oneOf([...state.products].filter(({ prices }) => prices.dine_in));
    const priceCents = product.prices.dine_in!.priceCents + dice.between(-3, 3) * 50;
    if (priceCents <= 0) return null;
    state.products.put({ ...product, prices: { ...product.prices, dine_in: { priceCents, vatRate: 10 } } });
    return () => state.products.put(product);
  },
  function dropOptions({ cloud: { state }, dice }) {
    const group = dice.oneOf([...state.modifierGroups]);
    state.modifierGroups.put({ ...group, minSelect: 0, options: group.options.slice(1) });
    return () => state.modifierGroups.put(group);
  },
  function moveDepartment({ cloud: { state }, dice }) {
    const route = dice.oneOf([...state.terminalRoutes]);
    const { id: printerId } = dice.oneOf(state.printers.where('locationId', HOUSE));
    state.terminalRoutes.put({ ...route, printerId });
    return () => state.terminalRoutes.put(route);
  },
  function archiveZone({ cloud: { state, clock }, dice }) {
    const zone = dice.oneOf(state.deliveryZones.where('locationId', HOUSE));
    state.deliveryZones.put({ ...zone, archivedAt: new Date(clock.now()).toISOString() });
    return () => state.deliveryZones.put(zone);
  },
  /** Somebody who was written down twice, and whose order is yet to arrive. */
  function deleteCaller({ cloud: { state } }) {
    const busy = new Set([...state.orders, ...state.works].map(({ customerId }) => customerId));
    const caller = [...state.customers].findLast(({ id }) => !busy.has(id));
    if (!caller) return null;
    for (const { id } of state.contacts.where('customerId', caller.id)) state.contacts.delete(id);
    for (const { id } of state.addresses.where('customerId', caller.id)) state.addresses.delete(id);
    state.customers.delete(caller.id);
    return () => {};
  },
  function withdrawRight({ cloud: { state }, dice }) {
    const grant = dice.oneOf(state.grants.where('locationId', HOUSE));
    const lost = dice.oneOf(['order.discount', 'order.priceChange', 'order.removeFired', 'order.cancel', 'order.move']);
    state.grants.put({ ...grant, permissions: grant.permissions.filter((key) => key !== lost) });
    return () => state.grants.put(grant);
  },
];

/** Somebody in the office puts the menu, the zones and the rights in order, in the middle of service. */
export function tidyUp(opening: Opening, cloud: Cloud, note: (what: string) => void): void {
  const { timeline, dice, closing } = opening;
  timeline.after(dice.between(3, 15) * MINUTE, HOUSE_CLOCK, () => {
    if (timeline.now() >= closing) return;
    const change = dice.oneOf(CHANGES);
    const putBack = change({ cloud, dice });
    if (putBack === null) return tidyUp(opening, cloud, note);
    note(change.name);
    timeline.after(dice.between(5, 20) * MINUTE, HOUSE_CLOCK, () => {
      putBack();
      tidyUp(opening, cloud, note);
    });
  });
}
