import { isPriceReplaced, priceAfterChoice } from '../../domain/order-lines/dish-price';
import type { CatalogModifierGroup, CatalogModifierOption } from '../../store/catalogue/records';
import { ruleText } from '../../sync/refusals/rule-text';
import { Observed } from '../../platform/observed';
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
export class ModifierSession extends Observed<ModifierCarry> {
  readonly target: ModifierTarget;

  constructor(target: ModifierTarget) {
    super(startOf(target));
    this.target = target;
  }

  readonly write = (note: string): void => this.patch({ note });

  add(group: CatalogModifierGroup, option: CatalogModifierOption): void {
    if (!this.addReason(group, option)) this.edit(addModifierUnit(this.draft, option));
  }

  take(option: CatalogModifierOption): void {
    this.edit(removeLastModifierUnit(this.draft, option.id));
  }

  choose(group: CatalogModifierGroup, option: CatalogModifierOption): void {
    if (!this.chooseReason(group, option)) this.edit(chooseSingleModifier(this.draft, group, option));
  }

  raise(ingredient: CatalogModifierGroup): void {
    if (!this.raiseReason(ingredient)) this.edit(ingredientInc(this.draft, ingredient));
  }

  lower(ingredient: CatalogModifierGroup): void {
    if (!this.lowerReason(ingredient)) this.edit(ingredientDec(this.draft, ingredient));
  }

  addReason(group: CatalogModifierGroup, option: CatalogModifierOption): string | undefined {
    return addUnitReason(group, this.countIn(group), this.draft, option, this.lowestDishPriceCents);
  }

  chooseReason(group: CatalogModifierGroup, option: CatalogModifierOption): string | undefined {
    return chooseSingleReason(group, this.draft, option, this.lowestDishPriceCents);
  }

  raiseReason(ingredient: CatalogModifierGroup): string | undefined {
    return ingredientIncReason(ingredient, this.countIn(ingredient), this.draft, this.lowestDishPriceCents);
  }

  lowerReason(ingredient: CatalogModifierGroup): string | undefined {
    return ingredientDecReason(ingredient, this.countIn(ingredient), this.draft, this.lowestDishPriceCents);
  }

  /** Why the choice can't be saved as it is. */
  saveReason(canWrite: boolean): string | undefined {
    if (!canWrite) return 'non hai il permesso di scrivere su questo ordine';
    const { target, draft } = this;
    for (const group of target.product.modifierGroups) {
      const reason = groupCountReason(group, this.countIn(group));
      if (reason) return reason;
    }
    // "Il prezzo è quello della scelta": one that was typed before the tap has no line to go to.
    if (target.mode === 'new' && target.line.unitPriceCents !== null && isPriceReplaced(target.product, draft)) {
      return ruleText('item_priced_by_option');
    }
    const before = target.mode === 'new' ? [] : target.current;
    return belowZeroReason(this.lowestDishPriceCents, before, draft);
  }

  totalCents(quantity: number): number {
    return this.draft.reduce((sum, entry) => sum + entry.unitPriceCents, this.dishPriceCents) * quantity;
  }

  /** Nothing is lost when the window goes. */
  readonly isSaved = (): boolean => {
    const { target } = this;
    const { draft, note } = this.get();
    return target.mode === 'existing' && draft === target.current && note === (target.note ?? '');
  };

  /** Without a correction the kitchen would never read the new note, so the line keeps the one that it knows. */
  choice(printCorrection: boolean | null): ModifierChoice {
    const { target } = this;
    const { draft, note } = this.get();
    const keepsNote = target.mode === 'existing' && printCorrection === false;
    return { modifiers: draft, note: keepsNote ? target.note : note.trim() || null, printCorrection };
  }

  /** A price that was typed before the tap is the dish's own. */
  private get dishPriceCents(): number {
    const { target } = this;
    const keyedCents = target.mode === 'new' ? target.line.unitPriceCents : null;
    return this.withoutReplaced(keyedCents ?? target.unitPriceCents);
  }

  /** An option may take the place of the dish's price, or give it back. */
  private withoutReplaced(unitPriceCents: number): number {
    const { target, draft } = this;
    const before = target.mode === 'new' ? [] : target.current;
    const now = { unitPriceCents, vatRateBasisPoints: 0 };
    return priceAfterChoice(now, target.product, before, draft).unitPriceCents;
  }

  /** The dish goes into the order at its list price, and only then takes the typed one: its modifiers have to fit both. */
  private get lowestDishPriceCents(): number {
    return Math.min(this.dishPriceCents, this.withoutReplaced(this.target.unitPriceCents));
  }

  private countIn(group: CatalogModifierGroup): number {
    return unitsInGroup(this.draft, group);
  }

  private get draft(): ModifierDraft {
    return this.get().draft;
  }

  private edit(draft: ModifierDraft): void {
    this.patch({ draft });
  }
}

function startOf(target: ModifierTarget): ModifierCarry {
  if (target.mode === 'new') return { draft: [], note: '' };
  return target.carry ?? { draft: target.current, note: target.note ?? '' };
}
