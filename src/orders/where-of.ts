import { SalesChannel } from '../api/schema-enums';

export interface OrderPlace {
  title: string;
  /** The same in the tile of a list. */
  lead: string;
  leadTone: 'info' | 'neutral' | 'primary' | 'success';
  place: 'Asporto' | 'Banco' | 'Domicilio' | 'Sala';
}

const placeOf = (place: OrderPlace['place'], leadTone: OrderPlace['leadTone']): OrderPlace => ({
  title: place,
  lead: place.slice(0, 2).toUpperCase(),
  leadTone,
  place,
});

const TAKEAWAY = placeOf('Asporto', 'success');
const DELIVERY = placeOf('Domicilio', 'info');
const COUNTER = placeOf('Banco', 'neutral');
const ROOM = placeOf('Sala', 'primary');

/** Where an order is or was served, as lists show it. */
export function whereOf(
  { channel, tableId }: { channel: SalesChannel; tableId: string | null },
  tables: readonly { id: string; name: string }[],
): OrderPlace {
  if (channel === SalesChannel.Takeaway) return TAKEAWAY;
  if (channel === SalesChannel.Delivery) return DELIVERY;
  if (tableId === null) return COUNTER;
  const name = tables.find(({ id }) => id === tableId)?.name;
  if (name === undefined) return ROOM;
  return { ...ROOM, title: tableTitle(name), lead: isNumber(name) ? `T${name}` : leadOf(name) };
}

const isNumber = (name: string) => /^\d+$/.test(name);

/** A number alone says nothing among others. */
export const tableTitle = (name: string) => (isNumber(name) ? `Tavolo ${name}` : name);

/** What a tile has room for. */
const WHOLE_LENGTH = 5;

/** The first letters of "Veranda" tell enough, but those of "9+10" would name another table. */
function leadOf(name: string): string {
  if (/\d/.test(name) && name.length <= WHOLE_LENGTH) return name;
  const [first, ...joined] = name.split('+');
  return joined.length > 0 ? `${first!.slice(0, 3)}+…` : name.slice(0, 3).toUpperCase();
}
