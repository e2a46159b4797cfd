import { expect, it } from 'vitest';
import { diffModifierGroup } from './diff-modifier-group';
import { draftOfServerGroup, emptyGroupDraft, newOptionDraft, type ModifierGroupDraft } from './modifier-group-draft';
import { withPricingChoice } from './pricing-choice';
import { rebaseDraft } from './rebase-draft';

const SAVED = draftOfServerGroup({
  id: 'cheese',
  name: 'Formaggio',
  kind: 'ingredient',
  minSelect: 0,
  maxSelect: 3,
  pricingMode: 'of the future',
  sortOrder: 4,
  options: [
    { id: 'without', productId: 'grana', role: 'remove', sortOrder: 0 },
    { id: 'more', productId: 'pecorino', role: 'add', sortOrder: 7 },
  ],
  targets: [
    { scope: 'category', kind: 'attach', targetId: 'primi' },
    { scope: 'product', kind: 'exclude', targetId: 'trofie' },
  ],
});
const PIZZE = { scope: 'category', targetId: 'pizze' } as const;
const LUNCH = { scope: 'menu', targetId: 'pranzo' } as const;

it('makes a new group at its first place, then all that belongs to it', () => {
  const empty = { ...emptyGroupDraft(5), minSelect: 1 };
  const options = [newOptionDraft([], 'grana')];
  const draft = { ...empty, name: ' Sopra ', options, attaches: [PIZZE, LUNCH], exclusions: ['marinara'] };
  const fields = { name: 'Sopra', minSelect: 0, maxSelect: 1, pricingMode: 'add', kind: 'standard', sortOrder: 5 };
  const creation = { op: 'createGroup', ...fields, ...PIZZE };
  const rest = [
    { op: 'createOption', groupId: null, productId: 'grana', role: null, sortOrder: 0 },
    { op: 'attach', groupId: null, ...LUNCH },
    { op: 'setExcluded', groupId: null, productId: 'marinara', excluded: true },
    { op: 'updateGroup', id: null, minSelect: 1 },
  ];
  const steps = diffModifierGroup(null, draft);
  expect(steps).toEqual([creation, ...rest]);

  // Its answer was lost, and meanwhile the group got another name.
  const [unanswered] = steps as Parameters<typeof diffModifierGroup>[2][];
  expect(diffModifierGroup(empty, { ...draft, name: 'Sotto' }, unanswered)).toEqual([
    creation,
    { op: 'updateGroup', id: null, name: 'Sotto' },
    ...rest,
  ]);
});

it.each<[string, (draft: ModifierGroupDraft) => ModifierGroupDraft, object[]]>([
  ['nothing but blanks', (draft) => ({ ...draft, name: 'Formaggio ' }), []],
  ['no limit', (draft) => ({ ...draft, maxSelect: null }), [{ op: 'updateGroup', id: 'cheese', maxSelect: null }]],
  [
    'another pricing, before which no option may have a role',
    (draft) => withPricingChoice(draft, 'add'),
    [
      { op: 'updateOption', id: 'without', role: null },
      { op: 'updateOption', id: 'more', role: null },
      { op: 'updateGroup', id: 'cheese', kind: 'standard' },
    ],
  ],
  [
    'the same pricing after a look at another',
    (draft) => withPricingChoice(withPricingChoice(draft, 'add'), 'ingredient'),
    [],
  ],
  [
    'all options in exchange for another, of which one has to be chosen',
    (draft) => ({ ...draft, minSelect: 2, options: [newOptionDraft([], 'asiago')] }),
    [
      { op: 'deleteOption', id: 'without' },
      { op: 'deleteOption', id: 'more' },
      { op: 'createOption', groupId: 'cheese', productId: 'asiago', role: 'remove', sortOrder: 0 },
      { op: 'updateGroup', id: 'cheese', minSelect: 2 },
    ],
  ],
  [
    'an option taken out and chosen again, and other places',
    (draft) => ({
      ...draft,
      options: [...draft.options.slice(1), newOptionDraft(draft.options, 'grana')],
      attaches: [PIZZE],
      exclusions: ['marinara'],
    }),
    [
      { op: 'setExcluded', groupId: 'cheese', productId: 'trofie', excluded: false },
      { op: 'detach', groupId: 'cheese', scope: 'category', targetId: 'primi' },
      { op: 'deleteOption', id: 'without' },
      { op: 'createOption', groupId: 'cheese', productId: 'grana', role: 'remove', sortOrder: 8 },
      { op: 'attach', groupId: 'cheese', ...PIZZE },
      { op: 'setExcluded', groupId: 'cheese', productId: 'marinara', excluded: true },
    ],
  ],
])('saves %s', (_change, edit, steps) => {
  expect(diffModifierGroup(SAVED, edit(SAVED))).toEqual(steps);
});

it('keeps what a colleague has changed meanwhile, and what was chosen here', () => {
  const [without, plain] = SAVED.options as [ModifierGroupDraft['options'][0], ModifierGroupDraft['options'][0]];
  const draft = {
    ...SAVED,
    name: 'Formaggi',
    options: [without, newOptionDraft(SAVED.options, 'asiago'), newOptionDraft(SAVED.options, 'brie')],
    attaches: [...SAVED.attaches, PIZZE],
    exclusions: [],
  };
  const brie = { id: 'their brie', productId: 'brie', role: 'remove', sortOrder: 8 } as const;
  const theirs = { ...SAVED, minSelect: 1, options: [plain, brie], attaches: [LUNCH], exclusions: ['trofie', 'pesto'] };
  const merged = rebaseDraft(SAVED, draft, theirs);
  expect(merged).toEqual({
    ...theirs,
    name: 'Formaggi',
    options: [brie, { id: null, productId: 'asiago', role: null, sortOrder: 9 }],
    attaches: [LUNCH, PIZZE],
    exclusions: ['pesto'],
  });
  expect(diffModifierGroup(theirs, merged).map(({ op }) => op)).toEqual([
    'setExcluded',
    'deleteOption',
    'updateGroup',
    'createOption',
    'attach',
  ]);
});
