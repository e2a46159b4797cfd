import type { RegisterButtonConfig, RegisterButtonId } from '../../../domain/register/layout/buttons';
import { resolveNarrowLayout } from '../../../domain/register/layout/narrow-layout';
import type {
  NarrowElement,
  RegisterLayout,
  RegisterLeaf,
  RegisterNode,
} from '../../../domain/register/layout/register-layout';

/** What the layout in use changes about the gestures of the register. */
export interface LayoutTraits {
  /** Whether it has a place for where the order is. */
  namesPlace: boolean;
  /** Whether it shows the courses, so that one of them can take the new lines. */
  hasCourses: boolean;
  /** The tab in front if the keypad is in sight there, or the one to go to; null for a layout without a keypad. */
  tabToType(tab: string): string | null;
  showsMenu(tab: string): boolean;
  buttonOf(id: RegisterButtonId): RegisterButtonConfig | undefined;
}

const staysInFront = (tab: string) => tab;

/** The till's own register for a counter. */
export const WIDE_TRAITS: LayoutTraits = {
  namesPlace: true,
  hasCourses: false,
  tabToType: staysInFront,
  showsMenu: () => true,
  buttonOf: () => undefined,
};
const NARROW_TRAITS: LayoutTraits = {
  ...WIDE_TRAITS,
  tabToType: () => 'keypad',
  showsMenu: (tab) => tab === 'menu',
};

export function layoutTraits(layout: RegisterLayout | null, wide: boolean): LayoutTraits {
  if (layout === null) return wide ? WIDE_TRAITS : NARROW_TRAITS;
  return wide ? gridTraits(leavesOf(layout.root.children)) : tabTraits(layout);
}

export const leavesOf = (nodes: readonly RegisterNode[]): RegisterLeaf[] =>
  nodes.flatMap((node) => (node.type === 'container' ? leavesOf(node.children) : node));

function gridTraits(leaves: readonly RegisterLeaf[]): LayoutTraits {
  const buttons = leaves.flatMap((leaf) => (leaf.type === 'button' ? leaf.button : []));
  const has = (type: RegisterLeaf['type']) => leaves.some((leaf) => leaf.type === type);
  return {
    namesPlace: has('table'),
    hasCourses: has('courses'),
    tabToType: has('keypad') ? staysInFront : () => null,
    showsMenu: () => true,
    buttonOf: (id) => buttons.find((button) => button.id === id),
  };
}

function tabTraits(layout: RegisterLayout): LayoutTraits {
  const { top, tabs } = resolveNarrowLayout(layout);
  const buttons = buttonsOf([top, ...tabs].flatMap(({ elements }) => elements));
  const tabsWith = (type: NarrowElement['type']) =>
    tabs.flatMap(({ elements }, index) => (elements.some((element) => element.type === type) ? tabId(index) : []));
  const withKeypad = tabsWith('keypad');
  return {
    namesPlace: leavesOf(layout.root.children).some(({ type }) => type === 'table'),
    hasCourses: tabsWith('courses').length > 0,
    tabToType: (tab) => (withKeypad.includes(tab) ? tab : (withKeypad[0] ?? null)),
    // Until a tab was chosen, the first one is in front.
    showsMenu: (tab) => tabsWith('menu').includes(tabs[Number(tab)] ? tab : tabId(0)),
    buttonOf: (id) => buttons.find((button) => button.id === id),
  };
}

/** By its place in the whole layout: a tab that isn't drawn for somebody must not move the others. */
export const tabId = (index: number): string => String(index);

export const buttonsOf = (elements: readonly NarrowElement[]): RegisterButtonConfig[] =>
  elements.flatMap((element) => (element.type === 'buttons' ? element.buttons : []));
