import { PosOrderDocument } from '../../../../api/operations/orders/orders';
import type { CommandKind } from '../../../../domain/commands/command-kinds';
import type { JsonObject } from '../../../../domain/json';
import { isLive } from '../../../../domain/order-lines/order-item';
import type { Sending } from '../../command-sender';
import { fitBill } from './fit-bill';

const orderInCloud = async ({ sender }: Sending, { orderId, locationId }: JsonObject) => {
  const asked = { id: String(orderId), locationId: String(locationId) };
  return (await sender.execute(PosOrderDocument, asked, { timeoutMs: sender.timeoutMs })).order;
};

/** Asks the cloud how things stand and answers what of the command is left to do; null when that can't help it. */
const LEFT: Partial<Record<CommandKind, (sending: Sending, input: JsonObject) => Promise<JsonObject | null>>> = {
  /** A colleague has taken off a dish that was to be sent: the kitchen gets the others. */
  async submitOrder(sending, input) {
    const order = await orderInCloud(sending, input);
    const gone = new Set(order?.items.filter((line) => !isLive(line)).map(({ id }) => id));
    const named = (input.itemIds ?? []) as string[];
    const itemIds = named.filter((id) => !gone.has(id));
    // Better every new dish than none.
    return itemIds.length < named.length ? { ...input, itemIds } : withoutNames(input);
  },
  /** The guest has paid for the way to the zone that the cloud knows. */
  async setOrderDelivery(sending, input) {
    const order = await orderInCloud(sending, input);
    return order && order.deliveryZoneId !== input.deliveryZoneId
      ? { ...input, deliveryZoneId: order.deliveryZoneId }
      : null;
  },
  recordPayment: async (sending, input) => ((await fitBill(sending)) ? input : null),
};

const withoutNames = ({ itemIds, ...input }: JsonObject) => (itemIds === undefined ? null : input);

export const whatIsLeft = async (sending: Sending): Promise<JsonObject | null> =>
  (await LEFT[sending.command.kind as CommandKind]?.(sending, JSON.parse(sending.command.variables) as JsonObject)) ??
  null;
