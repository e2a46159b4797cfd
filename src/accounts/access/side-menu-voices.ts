import { SalesChannel } from '../../api/schema-enums';
import type { PermissionKey } from '../../domain/permission-keys';
import type { IconName } from '../../ui/kit/text/icon-glyphs';
import type { RouteName } from '../../ui/routes/route-params';
import { TASK_KEYS, WORK_KEYS } from './work-menu';

export const TILL_FEATURE = 'device:till';
export const CALLER_ID_FEATURE = 'device:callerId';
export const TILL_SESSION_FEATURE = 'device:tillSession';
const WORKS_FEATURE = 'works';
export const TASKS_FEATURE = 'tasks';

export const COUNTER = 'counter';
export const SELL_GIFT_CARD = 'sell_gift_card';
export const EXIT_SESSION = 'exit_session';

export const FISCAL_CLOSE_PERMISSION = 'fiscalDay.close';
export const CHECKLISTS_PERMISSION = 'tasks.write';
export const TILL_MENU_PERMISSIONS = {
  floor: 'till.floor',
  counter: 'till.counter',
  takeaway: 'till.takeaway',
  delivery: 'till.delivery',
  orders: 'till.orders',
  calls: 'till.calls',
  customers: 'till.customers',
  documents: 'till.documents',
  hub: 'till.hub',
  giftCards: 'till.giftCards',
} as const satisfies Record<string, PermissionKey>;

/** In the order of the menu. */
const SECTION_TITLES = {
  home: null,
  service: 'Servizio',
  management: 'Gestione',
  endOfDay: 'Fine giornata',
  footer: null,
} as const;

export type MenuSection = keyof typeof SECTION_TITLES;
export type MenuAction = typeof COUNTER | typeof SELL_GIFT_CARD | typeof EXIT_SESSION;

export interface MenuVoice {
  label: string;
  glyph: IconName;
  section: MenuSection;
  /** The route that the voice opens; a voice without one has an action. */
  target?: RouteName;
  action?: MenuAction;
  /** The sales channel that has to be open for the voice to work. */
  channel?: SalesChannel;
  /** Features of the device and of the moment, all needed. */
  apps?: readonly string[];
  /** One of these permissions is enough. */
  permissions?: readonly PermissionKey[];
  /** All of these permissions are needed. */
  requires?: readonly PermissionKey[];
}

const IN_SESSION = [TILL_SESSION_FEATURE];
const ON_TILL_IN_SESSION = [TILL_FEATURE, TILL_SESSION_FEATURE];

export const MENU_VOICES: readonly MenuVoice[] = [
  { label: 'Home', glyph: 'house', target: 'Home', section: 'home' },
  {
    label: 'Sala',
    glyph: 'utensils',
    target: 'Floor',
    section: 'service',
    channel: SalesChannel.DineIn,
    apps: IN_SESSION,
    permissions: [TILL_MENU_PERMISSIONS.floor],
    requires: ['order.read'],
  },
  {
    label: 'Banco',
    glyph: 'coffee',
    action: COUNTER,
    section: 'service',
    channel: SalesChannel.DineIn,
    apps: IN_SESSION,
    permissions: [TILL_MENU_PERMISSIONS.counter],
    requires: ['order.read'],
  },
  {
    label: 'Asporto',
    glyph: 'shopping-bag',
    target: 'Takeaway',
    section: 'service',
    channel: SalesChannel.Takeaway,
    apps: IN_SESSION,
    permissions: [TILL_MENU_PERMISSIONS.takeaway],
    requires: ['order.read'],
  },
  {
    label: 'Domicilio',
    glyph: 'truck',
    target: 'Delivery',
    section: 'service',
    channel: SalesChannel.Delivery,
    apps: IN_SESSION,
    permissions: [TILL_MENU_PERMISSIONS.delivery],
    requires: ['order.read'],
  },
  {
    label: 'Ordini',
    glyph: 'receipt-text',
    target: 'Orders',
    section: 'service',
    apps: IN_SESSION,
    permissions: [TILL_MENU_PERMISSIONS.orders],
    requires: ['order.read'],
  },
  {
    label: 'Chiamate',
    glyph: 'phone',
    target: 'Calls',
    section: 'service',
    apps: [CALLER_ID_FEATURE, TILL_SESSION_FEATURE],
    permissions: [TILL_MENU_PERMISSIONS.calls],
    requires: ['order.read'],
  },
  {
    label: 'Vendi gift card',
    glyph: 'gift',
    action: SELL_GIFT_CARD,
    section: 'service',
    apps: ON_TILL_IN_SESSION,
    permissions: [TILL_MENU_PERMISSIONS.giftCards],
    requires: ['loyalty.till'],
  },
  {
    label: 'Clienti',
    glyph: 'users',
    target: 'Customers',
    section: 'management',
    permissions: [TILL_MENU_PERMISSIONS.customers],
    requires: ['customer.read'],
  },
  {
    label: 'Documenti',
    glyph: 'file-text',
    target: 'Documents',
    section: 'management',
    permissions: [TILL_MENU_PERMISSIONS.documents],
    requires: ['fiscalDocument.read'],
  },
  {
    label: 'Interventi',
    glyph: 'wrench',
    target: 'Work',
    section: 'management',
    apps: [WORKS_FEATURE],
    permissions: [...WORK_KEYS, ...TASK_KEYS],
  },
  {
    label: 'Checklist',
    glyph: 'list-checks',
    target: 'WorkChecklists',
    section: 'management',
    apps: [TASKS_FEATURE],
    permissions: [CHECKLISTS_PERMISSION],
  },
  {
    label: 'Chiusura cassa',
    glyph: 'lock',
    target: 'FiscalClose',
    section: 'endOfDay',
    apps: ON_TILL_IN_SESSION,
    permissions: [FISCAL_CLOSE_PERMISSION],
  },
  {
    label: 'Stampanti e hub',
    glyph: 'printer',
    target: 'Hub',
    section: 'endOfDay',
    apps: ON_TILL_IN_SESSION,
    permissions: [TILL_MENU_PERMISSIONS.hub],
    requires: ['hub.control'],
  },
  {
    label: 'Cambia cassa o sede',
    glyph: 'monitor',
    action: EXIT_SESSION,
    section: 'footer',
    permissions: ['device.read'],
  },
];

export interface MenuConditions {
  /** The work menu is open to this operator. */
  works: boolean;
  checklists: boolean;
  handheld: boolean;
  callerId: boolean;
  tillSession: boolean;
}

export function menuAppsOf(now: MenuConditions): ReadonlySet<string> {
  const features: [string, boolean][] = [
    [WORKS_FEATURE, now.works],
    [TASKS_FEATURE, now.checklists],
    [TILL_FEATURE, !now.handheld],
    [CALLER_ID_FEATURE, now.callerId],
    [TILL_SESSION_FEATURE, now.tillSession],
  ];
  return new Set(features.filter(([, present]) => present).map(([feature]) => feature));
}

export interface VisibleSection {
  id: MenuSection;
  title: string | null;
  voices: MenuVoice[];
}

/** The sections that have something to show, each with its visible voices. */
export function visibleMenuVoices(
  voices: readonly MenuVoice[],
  context: { apps: ReadonlySet<string>; can: (permission: PermissionKey) => boolean },
): VisibleSection[] {
  const { apps, can } = context;
  const visible = voices.filter(
    (voice) =>
      (voice.apps ?? []).every((app) => apps.has(app)) &&
      (!voice.permissions || voice.permissions.some(can)) &&
      (voice.requires ?? []).every(can),
  );
  return (Object.keys(SECTION_TITLES) as MenuSection[])
    .map((id) => ({ id, title: SECTION_TITLES[id], voices: visible.filter((voice) => voice.section === id) }))
    .filter((section) => section.voices.length > 0);
}

/** Whether somebody who works without a till would find anything to do in the menu. */
export function noTillHasVoices(
  work: Pick<MenuConditions, 'works' | 'checklists'>,
  can: (permission: PermissionKey) => boolean,
): boolean {
  const apps = menuAppsOf({ ...work, handheld: false, callerId: false, tillSession: false });
  return visibleMenuVoices(MENU_VOICES, { apps, can }).some(({ id }) => id !== 'home' && id !== 'footer');
}
