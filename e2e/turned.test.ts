import { afterAll, beforeAll, expect, inject, it } from 'vitest';
import { startWorld, type World } from '../dev/world';
import { TillPage } from './till-page';

type Tap = string | RegExp;

/** What somebody has opened, chosen and typed. */
interface Begun {
  what: string;
  /** The place of the side menu, then what is tapped there; "hold" before a name is a long tap. */
  taps: readonly Tap[];
  type?: readonly [field: string, text: string];
  /** Still there, whichever way the device is held. */
  keeps: readonly Tap[];
}

const BEGUN: readonly Begun[] = [
  { what: 'a number on the keypad', taps: ['Banco', /^Polpo e patate/, 'Quantità', '1', '2'], keeps: ['12'] },
  { what: 'a category', taps: ['Banco', 'Dolci'], keeps: [/^Tiramisù/] },
  {
    what: 'the question of the keypad',
    taps: ['Banco', /^Polpo e patate/, 'hold Cancella le righe scelte'],
    keeps: ['Svuota l’ordine'],
  },
  {
    what: 'what the keypad says',
    taps: ['Banco', /^Polpo e patate/, '1'],
    keeps: ['Scegli prima una modalità: da soli, i numeri non cambiano niente.'],
  },
  {
    what: 'a search',
    taps: ['Banco', 'Cerca'],
    type: ['Scrivi il nome del prodotto', 'pesto'],
    keeps: [/Trofie al pesto/],
  },
  {
    what: 'a note',
    taps: ['Banco', /^Polpo e patate/, 'Nota'],
    type: ['Nota dell’ordine', 'tavolo di fretta'],
    keeps: ['Salva'],
  },
  {
    what: 'the choices of a dish',
    taps: ['Banco', 'Secondi', /^Tagliata di manzo/, /^Media/],
    type: ['Nota per la cucina', 'senza sale'],
    keeps: [/^Salva/],
  },
  {
    what: 'a part of the bill',
    taps: ['Banco', /^Polpo e patate/, 'Cassa', 'Cifra'],
    type: ['Cifra (€)', '7,00'],
    keeps: ['Avanti'],
  },
  {
    what: 'why a button is off',
    taps: ['Banco', /^Polpo e patate/, 'Cassa', 'Cifra', 'Avanti', /^(Totale|Da incassare)/],
    keeps: ['Perché è spento'],
  },
  { what: 'a table to be split', taps: ['Sala', 'hold 4', 'Dividi', '3'], keeps: ['Dividi in 3'] },
  { what: 'how many guests there are', taps: ['Sala', '4', '6'], keeps: ['Apri il tavolo'] },
  {
    what: 'who gets an order',
    taps: ['Asporto', 'Nuovo asporto', 'Tocca per compilare'],
    type: ["Nome (sull'ordine)", 'Ugo'],
    keeps: ['Asporto'],
  },
  { what: 'a search of orders', taps: ['Ordini'], type: ['Cerca tavolo o numero', 'T4'], keeps: [] },
  {
    what: 'a new customer',
    taps: ['Clienti', 'Nuovo cliente'],
    type: ['Ragione sociale', 'Bar Pré'],
    keeps: ['Nuovo cliente'],
  },
  {
    what: 'the tab of a page',
    taps: ['Stampanti e hub', 'Manutenzione', 'Cancella i completati'],
    keeps: ['Cancella i completati'],
  },
  { what: 'a work', taps: ['Interventi', 'Nuovo', /^Mansione/], type: ['Titolo', 'Pulire la cappa'], keeps: [] },
  { what: 'a gift card', taps: ['Vendi gift card', 'Altro', '4', '2'], keeps: [/^Incassa €0,42/] },
];

const SIZES = [
  [800, 1280],
  [390, 800],
  [1280, 800],
] as const;

let world: World;
let till: TillPage;
beforeAll(async () => {
  world = await startWorld({ page: inject('page') });
  till = await TillPage.open(world.tillAddress);
  await till.start();
});
afterAll(async () => {
  await till?.close();
  await world?.stop();
});

const field = (label: string) => till.page.getByLabel(label, { exact: true }).last();

it.each(BEGUN)('keeps $what when the tablet is turned', async ({ taps, type, keeps }) => {
  await till.page.reload();
  till.page.setDefaultTimeout(8000);
  await till.button('Apri il menu').click();
  for (const tap of taps) {
    const isHeld = typeof tap === 'string' && tap.startsWith('hold ');
    const name = isHeld ? tap.slice('hold '.length) : tap;
    const tab = till.page.getByRole('tab', { name, exact: true });
    await till
      .button(name)
      .or(tab)
      .last()
      .click(isHeld ? { delay: 800 } : undefined);
  }
  if (type) await field(type[0]).fill(type[1]);
  for (const [width, height] of SIZES) {
    await till.page.setViewportSize({ width, height });
    for (const kept of keeps) await till.text(kept).or(till.button(kept)).last().waitFor();
    if (type) await expect.poll(() => field(type[0]).inputValue()).toBe(type[1]);
  }
});
