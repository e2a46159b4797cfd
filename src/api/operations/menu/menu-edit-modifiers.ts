import { type AnswerOf, listOf, number, numberOrNull, text, value } from '../../fields-of';
import type {
  ModifierGroupKind,
  ModifierOptionRole,
  ModifierTargetKind,
  ModifierTargetScope,
  ProductType,
} from '../../schema-enums';
import { operation } from '../../operation';

interface AtLocation {
  locationId: string;
}

const $ = 'locationId: $locationId';
const NAMED = { id: text, name: text };

/** The groups of a location, and all that they can be made of. */
const SOURCE = {
  locationModifierGroups: listOf({
    $,
    ...NAMED,
    kind: value<ModifierGroupKind>(),
    minSelect: number,
    maxSelect: numberOrNull,
    pricingMode: text,
    sortOrder: number,
    options: listOf({ id: text, productId: text, role: value<ModifierOptionRole | null>(), sortOrder: number }),
    targets: listOf({ scope: value<ModifierTargetScope>(), kind: value<ModifierTargetKind>(), targetId: text }),
  }),
  products: listOf({ $, ...NAMED, type: value<ProductType>() }),
  productPrices: listOf({ $, productId: text, priceCents: numberOrNull }),
  categories: listOf({ $, ...NAMED }),
  menus: listOf({ $, ...NAMED }),
};
export interface ModifierEditorSourceAnswer extends AnswerOf<typeof SOURCE> {}

export const PosModifierEditorSourceDocument = operation<AtLocation>('query PosModifierEditorSource($locationId: ID!)')(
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

type Input<Fields> = { input: AtLocation & Fields };
type OfGroup = { modifierGroupId: string };

export const PosCreateModifierGroupDocument = operation<Input<ModifierGroupFields & AtPlace & { sortOrder: number }>>(
  'mutation PosCreateModifierGroup($input: CreateModifierGroupInput!)',
)({ createModifierGroup: { $: 'input: $input', id: text } });

export const PosUpdateModifierGroupDocument = operation<Input<{ id: string } & Partial<ModifierGroupFields>>>(
  'mutation PosUpdateModifierGroup($input: UpdateModifierGroupInput!)',
)({ updateModifierGroup: { $: 'input: $input', id: text } });

export const PosDeleteModifierGroupDocument = operation<Input<{ id: string }>>(
  'mutation PosDeleteModifierGroup($input: DeleteModifierGroupInput!)',
)({ deleteModifierGroup: { $: 'input: $input', id: text } });

export const PosAttachModifierGroupDocument = operation<Input<OfGroup & AtPlace>>(
  'mutation PosAttachModifierGroup($input: AttachModifierGroupInput!)',
)({ attachModifierGroup: { $: 'input: $input', id: text } });

export const PosDetachModifierGroupDocument = operation<Input<OfGroup & AtPlace>>(
  'mutation PosDetachModifierGroup($input: DetachModifierGroupInput!)',
)({ detachModifierGroup: { $: 'input: $input', id: text } });

export const PosSetModifierGroupExcludedDocument = operation<Input<OfGroup & { productId: string; excluded: boolean }>>(
  'mutation PosSetModifierGroupExcluded($input: SetModifierGroupExcludedInput!)',
)({ setModifierGroupExcluded: { $: 'input: $input', id: text } });

export const PosCreateModifierOptionDocument = operation<
  Input<OfGroup & { productId: string; sortOrder: number; role?: ModifierOptionRole }>
>('mutation PosCreateModifierOption($input: CreateModifierOptionInput!)')({
  createModifierOption: { $: 'input: $input', id: text },
});

export const PosUpdateModifierOptionDocument = operation<
  /** Null clears it. */
  Input<{ id: string; role: ModifierOptionRole | null }>
>('mutation PosUpdateModifierOption($input: UpdateModifierOptionInput!)')({
  updateModifierOption: { $: 'input: $input', id: text },
});

export const PosDeleteModifierOptionDocument = operation<Input<{ id: string }>>(
  'mutation PosDeleteModifierOption($input: DeleteModifierOptionInput!)',
)({ deleteModifierOption: { $: 'input: $input', id: text } });
