import { SalesChannel } from '../../api/schema-enums';
import { compareText } from '../../domain/text-order';
import { POS_CHANNELS } from '../catalogue/kinds';
import { readMenus } from '../catalogue/readers/menus';
import type { CatalogMenu } from '../catalogue/records';
import type { LocalDb } from '../local-db';

/** A menu that the till may sell from, with every sales channel it is published on. */
export interface SessionMenuOption {
  id: string;
  name: string;
  position: number;
  channels: SalesChannel[];
}

export const NO_MENU_REASON = 'Nessun menu scelto: riapri la scelta della cassa';

export const readSessionMenus = (db: LocalDb, locationId: string): SessionMenuOption[] =>
  sessionMenuOptions(POS_CHANNELS.map((channel) => ({ channel, menus: readMenus(db, locationId, channel) })));

export function sessionMenuOptions(
  published: readonly { channel: SalesChannel; menus: readonly Omit<CatalogMenu, 'slug'>[] }[],
): SessionMenuOption[] {
  const options = new Map<string, SessionMenuOption>();
  for (const { channel, menus } of published) {
    for (const { id, name, position } of menus) {
      const option = options.get(id) ?? { id, name, position, channels: [] };
      if (!option.channels.includes(channel)) option.channels.push(channel);
      options.set(id, option);
    }
  }
  return [...options.values()].sort((a, b) => a.position - b.position || compareText(a.id, b.id));
}

interface ChannelWords {
  name: string;
  /** What stands after "in vendita". */
  where: string;
}

const IN_THE_ROOM: ChannelWords = { name: 'Sala', where: 'in sala' };
const ELSEWHERE: Partial<Record<SalesChannel, ChannelWords>> = {
  [SalesChannel.Takeaway]: { name: 'Asporto', where: 'su asporto' },
  [SalesChannel.Delivery]: { name: 'Domicilio', where: 'a domicilio' },
};
const wordsOf = (channel: SalesChannel) => ELSEWHERE[channel] ?? IN_THE_ROOM;

export const channelName = (channel: SalesChannel): string => wordsOf(channel).name;

/** "Sala · Domicilio", or "Solo sala". */
export function menuChannelsSummary({ channels }: Pick<SessionMenuOption, 'channels'>): string {
  const names = channels.map(channelName);
  if (names.length === 0) return 'Non in vendita';
  return names.length === 1 ? `Solo ${names[0]!.toLowerCase()}` : names.join(' · ');
}

type SoldMenu = Pick<SessionMenuOption, 'name' | 'channels'>;

/** Why nothing can be sold on the channel; null when it can. */
export function channelBlockedReason(menu: SoldMenu | null, channel: SalesChannel): string | null {
  if (!menu) return NO_MENU_REASON;
  return menu.channels.includes(channel) ? null : `«${menu.name}» non è in vendita ${wordsOf(channel).where}`;
}

const isPosChannel = (channel: string) => POS_CHANNELS.some((known) => known === channel);

/** Why an order of the channel can't be opened. An order of field work sells from no menu. */
export function orderChannelBlockedReason(menu: SoldMenu | null, channel: SalesChannel): string | null {
  const reason = isPosChannel(channel) ? channelBlockedReason(menu, channel) : null;
  return reason && `${reason}. Per aprirlo, cambia menu dalla scelta della cassa.`;
}
