import { serverAnswered } from '../../../../api/graphql-executor';
import { newId } from '../../../../platform/random/new-id';
import { Observed } from '../../../../platform/observed';
import {
  diffModifierGroup,
  groupCreatedBy,
  type CreateGroupStep,
  type ModifierStep,
} from '../draft/diff-modifier-group';
import { draftRule, draftRuleText } from '../draft/draft-rules';
import { attachKey, type ModifierGroupDraft } from '../draft/modifier-group-draft';
import { rebaseDraft } from '../draft/rebase-draft';
import { PartialSaveError, runModifierMutations } from '../source/run-modifier-mutations';

interface FormState {
  /** The group as the cloud has it; one without an id is not there yet. */
  saved: ModifierGroupDraft;
  draft: ModifierGroupDraft;
}

const textOf = (draft: ModifierGroupDraft): string => {
  const { id, name, minSelect, maxSelect, kind, pricingMode, options, attaches, exclusions } = draft;
  const chosen = options.map((option) => [option.id, option.productId, option.role]);
  const places = attaches.map(attachKey);
  return JSON.stringify([id, name, minSelect, maxSelect, kind, pricingMode, exclusions, chosen, places]);
};

export const isSameDraft = (a: ModifierGroupDraft, b: ModifierGroupDraft): boolean => textOf(a) === textOf(b);

/** One group while it is edited, and what has become of its saves. */
export class ModifierGroupForm extends Observed<FormState> {
  private readonly locationId: string;
  private unanswered: CreateGroupStep | null = null;
  private lastCommand = { change: '', id: '' };

  constructor(locationId: string, draft: ModifierGroupDraft) {
    super({ saved: draft, draft });
    this.locationId = locationId;
  }

  readonly change = (edit: (draft: ModifierGroupDraft) => ModifierGroupDraft): void => {
    const { saved, draft } = this.get();
    this.set({ saved, draft: edit(draft) });
  };

  /** Colleagues may change the same group: what was chosen here stays chosen, on top of it. */
  follow(now: ModifierGroupDraft): void {
    const { saved, draft } = this.get();
    if (now.id === saved.id && !isSameDraft(now, saved))
      this.set({ saved: now, draft: rebaseDraft(saved, draft, now) });
  }

  /** Why it can't be saved as it is. */
  problem(): string | null {
    const { saved, draft } = this.get();
    const rule = draftRule(draft, saved.id !== null && saved.pricingMode === 'replace');
    if (rule) return draftRuleText(rule);
    return this.steps().length === 0 ? NOTHING_TO_SAVE : null;
  }

  async save(): Promise<void> {
    const steps = this.steps();
    try {
      await runModifierMutations(this.locationId, steps, this.commandIdOf);
    } catch (error) {
      if (steps[0]?.op === 'createGroup') this.noteCreation(steps[0], error as PartialSaveError);
      throw error;
    }
  }

  /** A change that was never answered goes out again under its id, and the cloud knows that it has done it. */
  readonly commandIdOf = (change: string): string => {
    if (this.lastCommand.change !== change) this.lastCommand = { change, id: newId() };
    return this.lastCommand.id;
  };

  private steps(): ModifierStep[] {
    const { saved, draft } = this.get();
    return diffModifierGroup(saved, draft, this.unanswered);
  }

  private noteCreation(creation: CreateGroupStep, { createdId, cause }: PartialSaveError): void {
    this.unanswered = createdId || serverAnswered(cause) ? null : creation;
    if (!createdId) return;
    const { draft } = this.get();
    this.set({ saved: groupCreatedBy(creation, createdId), draft: { ...draft, id: createdId } });
  }
}

export const NOTHING_TO_SAVE = 'Niente da salvare';
