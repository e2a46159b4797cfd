import type { Page } from 'playwright-core';
import { afterEach, expect, it } from 'vitest';
import { startPieces } from '../start-pieces';

const pieces = startPieces();
let page: Page;
afterEach(() => page.context().close());

const button = (name: string) => page.getByRole('button', { name, exact: true }).filter({ visible: true });
const field = (name: string) => page.getByRole('textbox', { name, exact: true });
const task = () => pieces.world.cloud.state.works.get('man-furgone')!;

it('keeps what is typed on while a save is under way', async () => {
  page = await pieces.open('works-office?work=man-furgone');
  await page.getByRole('tab', { name: 'Sì', exact: true }).click();
  pieces.world.faults.next({ kind: 'late', ms: 2000 }, 'PosAnswerWorkChecklist');
  await button('Salva').click();
  await field('Altro da dire').fill('Una gomma è a terra');
  await page.getByText('Risposte salvate.').waitFor();
  expect(await field('Altro da dire').inputValue()).toBe('Una gomma è a terra');

  await button('Modifica lavoro').click();
  await field('Titolo').fill('Furgone bianco');
  pieces.world.faults.next({ kind: 'late', ms: 2000 }, 'PosUpdateWork');
  await button('Salva').first().click();
  await field("Che cosa c'è da fare").fill('Gonfiare le gomme');
  await page.getByText('Furgone bianco').waitFor();
  await button('Salva').first().click();
  await button('Modifica lavoro').waitFor();
  expect(task()).toMatchObject({ title: 'Furgone bianco', instructions: 'Gonfiare le gomme' });
});
