import type {
  ModifierGroupKind,
  ModifierOptionRole,
  ModifierTargetKind,
  ModifierTargetScope,
} from '../../../../api/schema-enums';

/** One group of the menu as its editor holds it. */
export interface ModifierGroupDraft {
  /** Null until the cloud has it. */
  id: string | null;
  name: string;
  minSelect: number;
  /** Null for no limit. */
  maxSelect: number | null;
  kind: ModifierGroupKind;
  /** Whether an option's price adds to the dish's or stands in its place. */
  pricingMode: 'add' | 'replace';
  options: ModifierOptionDraft[];
  attaches: ModifierAttach[];
  /** Products left out of a category or menu that has the group. */
  exclusions: string[];
  sortOrder: number;
}

export interface ModifierOptionDraft {
  id: string | null;
  productId: string;
  role: ModifierOptionRole | null;
  sortOrder: number;
}

/** Where a group is offered. */
export interface ModifierAttach {
  scope: ModifierTargetScope;
  targetId: string;
}

export const attachKey = ({ scope, targetId }: ModifierAttach): string => `${scope}:${targetId}`;

export interface ModifierSourceTarget extends ModifierAttach {
  kind: ModifierTargetKind;
}

/** One group as the cloud has it. */
export interface ModifierSourceGroup {
  id: string;
  name: string;
  kind: ModifierGroupKind;
  minSelect: number;
  maxSelect: number | null;
  pricingMode: string;
  sortOrder: number;
  options: (ModifierOptionDraft & { id: string })[];
  targets: ModifierSourceTarget[];
}

export function draftOfServerGroup({ targets, ...group }: ModifierSourceGroup): ModifierGroupDraft {
  const ofKind = (wanted: ModifierTargetKind) => targets.filter(({ kind }) => kind === wanted);
  return {
    ...group,
    pricingMode: group.pricingMode === 'replace' ? 'replace' : 'add',
    attaches: ofKind('attach').map(({ scope, targetId }) => ({ scope, targetId })),
    exclusions: ofKind('exclude').map(({ targetId }) => targetId),
  };
}

export const emptyGroupDraft = (sortOrder: number): ModifierGroupDraft => ({
  id: null,
  name: '',
  minSelect: 0,
  maxSelect: 1,
  kind: 'standard',
  pricingMode: 'add',
  options: [],
  attaches: [],
  exclusions: [],
  sortOrder,
});

/** After all the others. */
export const nextSortOrder = (sortOrders: readonly number[]): number =>
  sortOrders.length === 0 ? 0 : Math.max(...sortOrders) + 1;

export const newOptionDraft = (options: readonly ModifierOptionDraft[], productId: string): ModifierOptionDraft => ({
  id: null,
  productId,
  role: null,
  sortOrder: nextSortOrder(options.map(({ sortOrder }) => sortOrder)),
});
