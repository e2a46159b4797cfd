import type { Page } from 'playwright-core';

const shown = { visible: true };

/** What a finger finds on the page in front: those below stay where they are, with the same names on them. */
export const inFrontOf = (page: () => Page) => ({
  button: (name: string | RegExp) => page().getByRole('button', { name, exact: true }).filter(shown).last(),
  field: (name: string) => page().getByRole('textbox', { name, exact: true }).filter(shown).last(),
  text: (words: string | RegExp) => page().getByText(words, { exact: true }).filter(shown).last(),
});
