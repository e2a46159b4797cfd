import type {
  ModifierGroupKind,
  ModifierOptionRole,
  ModifierTargetKind,
  ModifierTargetScope,
  ProductType,
} from '../../schema-enums';
import type { Selection } from '../../fields-of';
import { operation } from '../../operation';

interface AtLocation {
  locationId: string;
}

export interface ServerEditableModifierGroup {
  id: string;
  name: string;
  kind: ModifierGroupKind;
  minSelect: number;
  maxSelect?: number | null;
  pricingMode: string;
  sortOrder: number;
  options: { id: string; productId: string; role?: ModifierOptionRole | null; sortOrder: number }[];
  targets: { scope: ModifierTargetScope; kind: ModifierTargetKind; targetId: string }[];
}

interface Named {
  id: string;
  name: string;
}

/** The groups of a location, and all that they can be made of. */
export interface ModifierEditorSourceAnswer {
  locationModifierGroups: ServerEditableModifierGroup[];
  products: (Named & { type: ProductType })[];
  productPrices: { productId: string; priceCents: number | null }[];
  categories: Named[];
  menus: Named[];
}

const $ = 'locationId: $locationId';
const NAMED = { id: true, name: true } as const;
const SOURCE: Selection<ModifierEditorSourceAnswer> = {
  locationModifierGroups: {
    $,
    ...NAMED,
    kind: true,
    minSelect: true,
    maxSelect: true,
    pricingMode: true,
    sortOrder: true,
    options: { id: true, productId: true, role: true, sortOrder: true },
    targets: { scope: true, kind: true, targetId: true },
  },
  products: { $, ...NAMED, type: true },
  productPrices: { $, productId: true, priceCents: true },
  categories: { $, ...NAMED },
  menus: { $, ...NAMED },
};

export const PosModifierEditorSourceDocument = operation<ModifierEditorSourceAnswer, AtLocation>(
  'query PosModifierEditorSource($locationId: ID!)',
  SOURCE,
);

interface ModifierGroupFields {
  name: string;
  minSelect: number;
  /** Null for no limit. */
  maxSelect: number | null;
  pricingMode: 'add' | 'replace';
  kind: ModifierGroupKind;
}

interface AtPlace {
  scope: ModifierTargetScope;
  targetId: string;
}

interface Changed {
  id: string;
}

type Input<Fields> = { input: AtLocation & Fields };
type OfGroup = { modifierGroupId: string };

export const PosCreateModifierGroupDocument = operation<
  { createModifierGroup: Changed },
  Input<ModifierGroupFields & AtPlace & { sortOrder: number }>
>('mutation PosCreateModifierGroup($input: CreateModifierGroupInput!)', {
  createModifierGroup: { $: 'input: $input', id: true },
});

export const PosUpdateModifierGroupDocument = operation<
  { updateModifierGroup: Changed },
  Input<{ id: string } & Partial<ModifierGroupFields>>
>('mutation PosUpdateModifierGroup($input: UpdateModifierGroupInput!)', {
  updateModifierGroup: { $: 'input: $input', id: true },
});

export const PosDeleteModifierGroupDocument = operation<{ deleteModifierGroup: Changed }, Input<{ id: string }>>(
  'mutation PosDeleteModifierGroup($input: DeleteModifierGroupInput!)',
  { deleteModifierGroup: { $: 'input: $input', id: true } },
);

export const PosAttachModifierGroupDocument = operation<{ attachModifierGroup: Changed }, Input<OfGroup & AtPlace>>(
  'mutation PosAttachModifierGroup($input: AttachModifierGroupInput!)',
  { attachModifierGroup: { $: 'input: $input', id: true } },
);

export const PosDetachModifierGroupDocument = operation<{ detachModifierGroup: Changed }, Input<OfGroup & AtPlace>>(
  'mutation PosDetachModifierGroup($input: DetachModifierGroupInput!)',
  { detachModifierGroup: { $: 'input: $input', id: true } },
);

export const PosSetModifierGroupExcludedDocument = operation<
  { setModifierGroupExcluded: Changed },
  Input<OfGroup & { productId: string; excluded: boolean }>
>('mutation PosSetModifierGroupExcluded($input: SetModifierGroupExcludedInput!)', {
  setModifierGroupExcluded: { $: 'input: $input', id: true },
});

export const PosCreateModifierOptionDocument = operation<
  { createModifierOption: Changed },
  Input<OfGroup & { productId: string; sortOrder: number; role?: ModifierOptionRole }>
>('mutation PosCreateModifierOption($input: CreateModifierOptionInput!)', {
  createModifierOption: { $: 'input: $input', id: true },
});

export const PosUpdateModifierOptionDocument = operation<
  { updateModifierOption: Changed },
  /** Null clears it. */
  Input<{ id: string; role: ModifierOptionRole | null }>
>('mutation PosUpdateModifierOption($input: UpdateModifierOptionInput!)', {
  updateModifierOption: { $: 'input: $input', id: true },
});

export const PosDeleteModifierOptionDocument = operation<{ deleteModifierOption: Changed }, Input<{ id: string }>>(
  'mutation PosDeleteModifierOption($input: DeleteModifierOptionInput!)',
  { deleteModifierOption: { $: 'input: $input', id: true } },
);
