import type { CatalogModifierGroup, CatalogModifierOption } from '../../store/catalogue/records';
import { ingredientDec, ingredientDecReason, ingredientInc, ingredientIncReason } from './ingredient';
import {
  addModifierUnit,
  chooseSingleModifier,
  removeLastModifierUnit,
  unitsInGroup,
  type ModifierDraft,
} from './modifier-draft';
import { addUnitReason, belowZeroReason, chooseSingleReason, groupCountReason } from './modifier-limits';
import type { ModifierCarry, ModifierChoice, ModifierTarget } from './modifier-target';

/**
 * What the operator puts together for one dish. It stands beside the drawing, so that each tap counts on top of the one
 * before, however fast they come.
 */
export class ModifierSession {
  readonly target: ModifierTarget;
  private held: ModifierCarry;
  private readonly listeners = new Set<() => void>();

  constructor(target: ModifierTarget) {
    this.target = target;
    this.held = startOf(target);
  }

  readonly get = (): ModifierCarry => this.held;

  readonly subscribe = (listener: () => void): (() => void) => {
    this.listeners.add(listener);
    return () => void this.listeners.delete(listener);
  };

  readonly write = (note: string): void => this.set({ ...this.held, note });

  add(group: CatalogModifierGroup, option: CatalogModifierOption): void {
    if (!this.addReason(group, option)) this.edit(addModifierUnit(this.held.draft, option));
  }

  take(option: CatalogModifierOption): void {
    this.edit(removeLastModifierUnit(this.held.draft, option.id));
  }

  choose(group: CatalogModifierGroup, option: CatalogModifierOption): void {
    if (!this.chooseReason(group, option)) this.edit(chooseSingleModifier(this.held.draft, group, option));
  }

  raise(ingredient: CatalogModifierGroup): void {
    if (!this.raiseReason(ingredient)) this.edit(ingredientInc(this.held.draft, ingredient));
  }

  lower(ingredient: CatalogModifierGroup): void {
    if (!this.lowerReason(ingredient)) this.edit(ingredientDec(this.held.draft, ingredient));
  }

  addReason(group: CatalogModifierGroup, option: CatalogModifierOption): string | undefined {
    return addUnitReason(group, this.countIn(group), this.held.draft, option, this.lowestDishPriceCents);
  }

  chooseReason(group: CatalogModifierGroup, option: CatalogModifierOption): string | undefined {
    return chooseSingleReason(group, this.held.draft, option, this.lowestDishPriceCents);
  }

  raiseReason(ingredient: CatalogModifierGroup): string | undefined {
    return ingredientIncReason(ingredient, this.countIn(ingredient), this.held.draft, this.lowestDishPriceCents);
  }

  lowerReason(ingredient: CatalogModifierGroup): string | undefined {
    return ingredientDecReason(ingredient, this.countIn(ingredient), this.held.draft, this.lowestDishPriceCents);
  }

  /** Why the choice can't be saved as it is. */
  saveReason(canWrite: boolean): string | undefined {
    if (!canWrite) return 'non hai il permesso di scrivere su questo ordine';
    const { target, held } = this;
    for (const group of target.product.modifierGroups) {
      const reason = groupCountReason(group, this.countIn(group));
      if (reason) return reason;
    }
    const before = target.mode === 'new' ? [] : target.current;
    return belowZeroReason(this.lowestDishPriceCents, before, held.draft);
  }

  totalCents(quantity: number): number {
    return this.held.draft.reduce((sum, entry) => sum + entry.unitPriceCents, this.dishPriceCents) * quantity;
  }

  /** Without a correction the kitchen would never read the new note, so the line keeps the one that it knows. */
  choice(printCorrection: boolean | null): ModifierChoice {
    const { target, held } = this;
    const keepsNote = target.mode === 'existing' && printCorrection === false;
    return { modifiers: held.draft, note: keepsNote ? target.note : held.note.trim() || null, printCorrection };
  }

  /** A price that was typed before the tap is the dish's own. */
  private get dishPriceCents(): number {
    const { target } = this;
    return (target.mode === 'new' ? target.line.unitPriceCents : null) ?? target.unitPriceCents;
  }

  /** The dish goes into the order at its list price, and only then takes the typed one: its modifiers have to fit both. */
  private get lowestDishPriceCents(): number {
    return Math.min(this.dishPriceCents, this.target.unitPriceCents);
  }

  private countIn(group: CatalogModifierGroup): number {
    return unitsInGroup(this.held.draft, group);
  }

  private edit(draft: ModifierDraft): void {
    this.set({ ...this.held, draft });
  }

  private set(held: ModifierCarry): void {
    this.held = held;
    for (const listener of this.listeners) listener();
  }
}

function startOf(target: ModifierTarget): ModifierCarry {
  if (target.mode === 'new') return { draft: [], note: '' };
  return target.carry ?? { draft: target.current, note: target.note ?? '' };
}
