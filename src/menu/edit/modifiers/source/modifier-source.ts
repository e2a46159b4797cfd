import {
  PosModifierEditorSourceDocument,
  type ModifierEditorSourceAnswer,
} from '../../../../api/operations/menu/menu-edit-modifiers';
import { compareItalian } from '../../../../domain/catalogue/italian-order';
import { log } from '../../../../platform/log';
import { Observed } from '../../../../platform/observed';
import { useObserved } from '../../../../ui/kit/observed';
import { editGraphql } from '../../access/edit-signer';
import type { ReachNames } from '../draft/group-summary';
import type { ModifierSourceGroup } from '../draft/modifier-group-draft';

export interface NamedItem {
  id: string;
  name: string;
}

export interface OptionProduct extends NamedItem {
  /** The lowest of its prices. */
  priceCents: number | null;
}

/** The groups of a location as the cloud has them now, and all that they can be made of. */
export interface ModifierSource {
  groups: ModifierSourceGroup[];
  products: OptionProduct[];
  /** Of covers and course markers too. */
  productNames: ReadonlyMap<string, string>;
  categories: NamedItem[];
  menus: NamedItem[];
}

export interface ModifierSourceState {
  status: 'idle' | 'loading' | 'ready' | 'error';
  locationId: string | null;
  data: ModifierSource | null;
}

const IDLE: ModifierSourceState = { status: 'idle', locationId: null, data: null };

const source = new Observed(IDLE);
let loads = 0;

/** Of the given location and no other. */
export function useModifierSource(locationId: string): ModifierSourceState {
  const state = useObserved(source);
  return state.locationId === locationId ? state : IDLE;
}

export const modifierSource = source.get;

/** What the list has to say about a save that stopped half way. */
const notice = new Observed<string | null>(null);
export const useModifierNotice = (): string | null => useObserved(notice);
export const setModifierNotice = notice.set;

/** Never fails: what became of it stands in the state. Only the last one started counts. */
export async function loadModifierSource(locationId: string): Promise<void> {
  const load = ++loads;
  const before = source.get();
  const data = before.locationId === locationId ? before.data : null;
  source.set({ status: 'loading', locationId, data });
  try {
    const answer = await editGraphql(PosModifierEditorSourceDocument, { locationId });
    if (load === loads) source.set({ status: 'ready', locationId, data: sourceOf(answer) });
  } catch (error) {
    if (load !== loads) return;
    log.warn('modificatori: lettura non riuscita', error);
    source.set({ status: 'error', locationId, data });
  }
}

function sourceOf(answer: ModifierEditorSourceAnswer): ModifierSource {
  const prices = new Map<string, number>();
  for (const { productId, priceCents } of answer.productPrices) {
    if (priceCents !== null) prices.set(productId, Math.min(priceCents, prices.get(productId) ?? Infinity));
  }
  return {
    groups: answer.locationModifierGroups
      .map((group) => ({
        ...group,
        maxSelect: group.maxSelect ?? null,
        options: group.options.map((option) => ({ ...option, role: option.role ?? null })),
      }))
      .toSorted((a, b) => a.sortOrder - b.sortOrder),
    products: answer.products
      .filter(({ type }) => type !== 'cover' && type !== 'course_marker')
      .map(({ id, name }) => ({ id, name, priceCents: prices.get(id) ?? null }))
      .toSorted((a, b) => compareItalian(a.name, b.name)),
    productNames: new Map(answer.products.map(({ id, name }) => [id, name])),
    categories: answer.categories,
    menus: answer.menus,
  };
}

export function reachNamesOf(data: ModifierSource | null): ReachNames {
  const names = (items: readonly NamedItem[] = []) => new Map(items.map(({ id, name }) => [id, name]));
  const lookUp = (known: ReadonlyMap<string, string>) => (id: string) => known.get(id) ?? '…';
  return {
    product: lookUp(data?.productNames ?? new Map()),
    category: lookUp(names(data?.categories)),
    menu: lookUp(names(data?.menus)),
  };
}
