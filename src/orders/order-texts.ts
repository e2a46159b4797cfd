import { SalesChannel } from '../api/schema-enums';

const PLACES: Partial<Record<SalesChannel, string>> = {
  [SalesChannel.Takeaway]: 'Asporto',
  [SalesChannel.Delivery]: 'Domicilio',
};

/** Where an order is, as the people who serve it say. */
export const orderPlaceText = (hasTable: boolean, tableName: string | null, channel: SalesChannel): string =>
  hasTable ? (tableName ?? 'Tavolo') : (PLACES[channel] ?? 'Banco');

/** The one way to write the number that the cloud gave an order: "12" and "—12" are both #12. */
export const displayNumberLabel = (number: string): string => number.replace(/^(—|(?=\d+$))/, '#');

export const orderNumberText = (displayNumber: string | null): string =>
  displayNumber === null ? 'n. al sync' : displayNumberLabel(displayNumber);
