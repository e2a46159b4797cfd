import { COUNTER, MENU_VOICES } from '../../../accounts/access/side-menu-voices';
import { workMenuOf } from '../../../accounts/access/work-menu';
import { menuSections } from '../../../shell/side-menu/menu-sections';
import type { LocalDb } from '../../../store/local-db';
import { readPermissions } from '../../../store/permissions/active-permissions';
import type { RouteName } from '../../../ui/routes/route-params';
import { ROUTES } from '../../../ui/routes/routes';

/** Whoever may come to an order by one of them may work on it. */
const WAYS_TO_ORDERS: ReadonlySet<string | undefined> = new Set(['Floor', 'Takeaway', 'Delivery', 'Orders', COUNTER]);

/** Which place a page belongs to; null for one that goes with the page below it. */
export const placeOf = (page: RouteName): RouteName | null => (page === 'Register' ? page : ROUTES[page].voice);

/** The places that whoever is at work may see, whatever this device has to offer. */
export function openPlaces(db: LocalDb, locationId: string): ReadonlySet<RouteName> {
  const work = workMenuOf({ permissions: readPermissions(db, locationId), knownKeys: null });
  const device = { handheld: false, callerId: true, tillSession: true };
  const voices = menuSections(MENU_VOICES, { db, locationId, work, ...device }).flatMap((section) => section.voices);
  const places = new Set(voices.flatMap(({ target }) => target ?? []));
  return voices.some(({ target, action }) => WAYS_TO_ORDERS.has(target ?? action)) ? places.add('Register') : places;
}

/** Those that have closed since, and haven't opened again. */
export function closedPlaces(
  before: ReadonlySet<RouteName>,
  closed: ReadonlySet<RouteName>,
  now: ReadonlySet<RouteName>,
): ReadonlySet<RouteName> {
  return new Set([...before, ...closed].filter((place) => !now.has(place)));
}
