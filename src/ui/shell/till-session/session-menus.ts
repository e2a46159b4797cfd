import { SalesChannel } from '../../../api/schema-enums';
import { POS_CHANNELS } from '../../../store/catalogue/kinds';
import { readMenus } from '../../../store/catalogue/readers/menus';
import type { LocalDb } from '../../../store/local-db';

/** A menu that the till may sell from, with every sales channel it is published on. */
export interface SessionMenuOption {
  id: string;
  name: string;
  position: number;
  channels: SalesChannel[];
}

export const NO_MENU_REASON = 'Nessun menu scelto: riapri la scelta della cassa';

const ON_CHANNEL: Partial<Record<SalesChannel, string>> = {
  [SalesChannel.Takeaway]: 'su asporto',
  [SalesChannel.Delivery]: 'a domicilio',
};

/** Why nothing can be sold on the channel; null when it can. */
export function channelBlockedReason(
  menu: Pick<SessionMenuOption, 'name' | 'channels'> | null,
  channel: SalesChannel,
): string | null {
  if (!menu) return NO_MENU_REASON;
  return menu.channels.includes(channel) ? null : `«${menu.name}» non è in vendita ${ON_CHANNEL[channel] ?? 'in sala'}`;
}

export function readSessionMenus(db: LocalDb, locationId: string): SessionMenuOption[] {
  const options = new Map<string, SessionMenuOption>();
  for (const channel of POS_CHANNELS) {
    for (const { id, name, position } of readMenus(db, locationId, channel)) {
      const option = options.get(id) ?? { id, name, position, channels: [] };
      option.channels.push(channel);
      options.set(id, option);
    }
  }
  return [...options.values()].sort((a, b) => a.position - b.position || (a.id < b.id ? -1 : 1));
}
