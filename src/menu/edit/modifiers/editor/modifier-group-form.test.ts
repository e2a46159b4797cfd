import { afterAll, beforeAll, beforeEach, expect, it, vi } from 'vitest';
import { startStaffedTill } from '../../../../accounts/access/linked-staff-fixture';
import { log } from '../../../../platform/log';
import { draftOfServerGroup, emptyGroupDraft, type ModifierGroupDraft } from '../draft/modifier-group-draft';
import { withPricingChoice } from '../draft/pricing-choice';
import { loadModifierSource, modifierSource } from '../source/modifier-source';
import { deleteModifierGroup } from '../source/run-modifier-mutations';
import { ModifierGroupForm } from './modifier-group-form';
import { PICKS, type Pick } from './picks';

const HERE = 'porto';

let till: Awaited<ReturnType<typeof startStaffedTill>>;
beforeAll(async () => {
  till = await startStaffedTill();
  till.accounts.setActive((await till.link('marta')).userId);
});
afterAll(() => till.world.stop());
beforeEach(() => till.world.faults.stop());

async function groupsCalled(...names: string[]): Promise<ModifierGroupDraft[]> {
  await loadModifierSource(HERE);
  return modifierSource()
    .data!.groups.filter(({ name }) => names.includes(name))
    .map(draftOfServerGroup);
}

async function edited(name: string) {
  const [group] = await groupsCalled(name);
  return new ModifierGroupForm(HERE, group!);
}

const pick = (form: ModifierGroupForm, what: Pick, id: string) => form.change((draft) => PICKS[what].take(draft, id));

const chosen = ({ options }: ModifierGroupDraft) => options.map(({ productId }) => productId);

/** What the editor does between two tries. */
async function readAgain(form: ModifierGroupForm): Promise<void> {
  await loadModifierSource(HERE);
  for (const group of modifierSource().data!.groups) form.follow(draftOfServerGroup(group));
}

function newGroup(name: string): ModifierGroupForm {
  const form = new ModifierGroupForm(HERE, { ...emptyGroupDraft(50), name });
  pick(form, 'category', 'dolci');
  pick(form, 'option', 'panna-cotta');
  pick(form, 'option', 'gelato');
  return form;
}

it.each(['lost', 'cut'] as const)('makes a group once, though the answer was %s and its name changed', async (kind) => {
  const form = newGroup(`Sopra ${kind}`);
  till.world.faults.next({ kind }, 'PosCreateModifierGroup');
  await expect(form.save()).rejects.toMatchObject({ applied: 0 });
  await readAgain(form);
  form.change((draft) => ({ ...draft, name: `Sotto ${kind}` }));
  await form.save();
  const made = await groupsCalled(`Sopra ${kind}`, `Sotto ${kind}`);
  expect(made.map((group) => [group.name, chosen(group)])).toEqual([[`Sotto ${kind}`, ['panna-cotta', 'gelato']]]);
});

it('goes on where the line broke, with a colleague at the same group', async () => {
  const form = newGroup('Guarnizione');
  pick(form, 'exclusion', 'tiramisu');
  form.change((draft) => ({ ...draft, minSelect: 1 }));
  till.world.faults.next({ kind: 'lost' }, 'PosCreateModifierOption');
  await expect(form.save()).rejects.toMatchObject({ applied: 1 });
  // Until there is something to choose, the desserts sell without a choice.
  expect(await groupsCalled('Guarnizione')).toMatchObject([{ minSelect: 0 }]);

  const theirs = await edited('Guarnizione');
  pick(theirs, 'option', 'tiramisu');
  theirs.change((draft) => ({ ...draft, maxSelect: null }));
  await theirs.save();

  await readAgain(form);
  await form.save();
  const [group, ...others] = await groupsCalled('Guarnizione');
  expect(others).toEqual([]);
  expect(group).toMatchObject({ minSelect: 1, maxSelect: null, exclusions: ['tiramisu'] });
  expect(chosen(group!).toSorted()).toEqual(['gelato', 'panna-cotta', 'tiramisu']);
});

it('stops at a refusal, and takes nothing back', async () => {
  const form = await edited('Contorno');
  pick(form, 'option', 'gone from the menu');
  pick(form, 'menu', 'menu-ristorante');
  form.change((draft) => ({ ...draft, name: 'Contorni' }));
  await expect(form.save()).rejects.toMatchObject({ applied: 1, message: 'gone from the menu not found' });
  expect(await groupsCalled('Contorni')).toMatchObject([{ attaches: form.get().saved.attaches }]);
});

it('tells the kitchen what a dish comes without, whatever the group was before', async () => {
  const offered = () =>
    [...till.world.cloud.state.modifierGroups]
      .find(({ name }) => name === 'Intolleranze')!
      .options.map(({ name, price }) => [name, price.priceCents]);
  const form = newGroup('Intolleranze');
  form.change((draft) => withPricingChoice(draft, 'ingredient'));
  await form.save();
  expect(offered()).toEqual([
    ['Senza panna cotta', 0],
    ['Senza gelato', 0],
  ]);
  for (const choice of ['add', 'ingredient'] as const) {
    const again = await edited('Intolleranze');
    again.change((draft) => withPricingChoice(draft, choice));
    await again.save();
  }
  expect(offered()).toContainEqual(['Senza gelato', 0]);
});

it('deletes a group once, though the answer was lost', async () => {
  const { commandIdOf, get } = await edited('Salsa');
  const remove = () => deleteModifierGroup(HERE, get().saved.id!, commandIdOf('delete'));
  till.world.faults.next({ kind: 'lost' }, 'PosDeleteModifierGroup');
  await expect(remove()).rejects.toThrow();
  await remove();
  expect(await groupsCalled('Salsa')).toEqual([]);
});

it('shows the last reading, and keeps the one before while there is no other', async () => {
  vi.spyOn(log, 'warn').mockReturnValue();
  till.world.faults.next({ kind: 'late', ms: 300 }, 'PosModifierEditorSource');
  const first = loadModifierSource('elsewhere');
  await loadModifierSource(HERE);
  await first;
  const { data } = modifierSource();
  expect(modifierSource()).toMatchObject({ status: 'ready', locationId: HERE });
  expect(data!.products.find(({ id }) => id === 'margherita')).toEqual({
    id: 'margherita',
    name: 'Margherita',
    priceCents: 750,
  });

  till.world.faults.next({ kind: 'cut' }, 'PosModifierEditorSource');
  await loadModifierSource(HERE);
  expect(modifierSource()).toEqual({ status: 'error', locationId: HERE, data });
});
