import type { ModifierTargetScope } from '../../../../api/schema-enums';
import { counted } from '../../../../domain/counted';
import type { ModifierGroupDraft } from './modifier-group-draft';

/** The names to show for the ids of a group. */
export type ReachNames = Record<ModifierTargetScope, (id: string) => string>;

const LABELS: Record<ModifierTargetScope, (name: string) => string> = {
  product: (name) => name,
  category: (name) => `categoria ${name}`,
  menu: (name) => `menu ${name}`,
};
const SCOPES = Object.keys(LABELS) as ModifierTargetScope[];
const PLACES_NAMED = 3;

export const attachLabel = (scope: ModifierTargetScope, name: string): string => LABELS[scope](name);

/** «2 opzioni · categoria Pizze, menu Pranzo, tranne Marinara» */
export function modifierGroupSummary(draft: ModifierGroupDraft, names: ReachNames): string {
  const { kind, options, pricingMode } = draft;
  const replaces = kind === 'standard' && pricingMode === 'replace';
  return [
    kind === 'ingredient'
      ? counted(options.length, 'ingrediente', 'ingredienti')
      : counted(options.length, 'opzione', 'opzioni'),
    ...(replaces ? ['sostituisce il prezzo'] : []),
    placesOf(draft, names),
  ].join(' · ');
}

function placesOf({ attaches, exclusions }: ModifierGroupDraft, names: ReachNames): string {
  if (attaches.length === 0) return 'non vale da nessuna parte';
  const places = SCOPES.flatMap((scope) =>
    attaches
      .filter((attach) => attach.scope === scope)
      .map(({ targetId }) => attachLabel(scope, names[scope](targetId))),
  );
  const others = places.length - PLACES_NAMED;
  const named = others > 0 ? [...places.slice(0, PLACES_NAMED), `+${others}`] : places;
  const except = exclusions.length > 0 ? `, tranne ${exclusions.map(names.product).join(', ')}` : '';
  return named.join(', ') + except;
}
