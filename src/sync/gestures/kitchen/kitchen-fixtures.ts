import { replaceCatalog } from '../../../store/catalogue/catalogue-store';
import type { LocalDb } from '../../../store/local-db';
import { writeSessionChoice } from '../../../store/settings/session-choice';
import type { OrderTicketPayload } from './order-ticket';
import { setActiveTicketPrinter } from './ticket-printer';

/** Makes the database that of a till, and answers the kitchen sheets that come out of it from now on. */
export function startPrinting(db: LocalDb): OrderTicketPayload[] {
  writeSessionChoice(db, { locationId: 'trattoria', terminalId: 'till', menuId: 'menu' });
  const printed: OrderTicketPayload[] = [];
  setActiveTicketPrinter((ticket) => {
    printed.push(ticket);
    return { status: 'queued' };
  });
  return printed;
}

/** What a cook reads: course headings in brackets, modifiers after their dish. */
export const readSheet = ({ items }: OrderTicketPayload): string[] =>
  items.map(({ name, quantity, courseMarker, modifiers }) =>
    courseMarker ? `[${name}]` : [`${quantity} ${name}`, ...modifiers.map((modifier) => modifier.name)].join(' + '),
  );

export const leaveOnlineOrdersTo = (db: LocalDb, orderTicketHubTerminalId: string) =>
  replaceCatalog(
    db,
    'locationHub',
    'trattoria',
    [
      {
        id: 'trattoria',
        payload: {
          id: 'trattoria',
          fiscalHubTerminalId: null,
          fiscalHubOnly: false,
          orderTicketHubTerminalId,
          webCashTerminalId: null,
        },
      },
    ],
    '',
  );
