import { SalesChannel } from '../api/schema-enums';
import { displayNumberLabel } from '../domain/orders/display-number';

const PLACES: Partial<Record<SalesChannel, string>> = {
  [SalesChannel.Takeaway]: 'Asporto',
  [SalesChannel.Delivery]: 'Domicilio',
};

/** Where an order is, as the people who serve it say. */
export const orderPlaceText = (hasTable: boolean, tableName: string | null, channel: SalesChannel): string =>
  hasTable ? (tableName ?? 'Tavolo') : (PLACES[channel] ?? 'Banco');

export const orderNumberText = (displayNumber: string | null): string =>
  displayNumber === null ? 'n. al sync' : displayNumberLabel(displayNumber);
