import type { SalesChannel } from '../../api/schema-enums';

export const TILL_CHANNEL = 'dine_in' satisfies SalesChannel;
/** The channels that sell from a menu of their own, at prices of their own. */
export const EXTRA_CHANNELS = ['takeaway', 'delivery'] as const satisfies readonly SalesChannel[];
export const POS_CHANNELS = [TILL_CHANNEL, ...EXTRA_CHANNELS] as const;

type ExtraChannel = (typeof EXTRA_CHANNELS)[number];
export type PosChannel = (typeof POS_CHANNELS)[number];

export type MenuKind = 'menu' | 'category' | 'product';

/** `product` for the tables, `product@takeaway` for a channel with its own menu. */
export type KindFor<Kind extends MenuKind> = Kind | `${Kind}@${ExtraChannel}`;

export const catalogKindFor = <Kind extends MenuKind>(kind: Kind, channel: PosChannel): KindFor<Kind> =>
  channel === TILL_CHANNEL ? kind : `${kind}@${channel}`;
