import { expect } from 'vitest';
import type { FiscalDocument } from '../../dev/devices/fiscal-printer/fiscal-memory';
import type { TillPage } from '../till-page';
import { onCard, type Party, type Wish } from './parties';

/** Typing a number is quicker than tapping a dish more often than this. */
const MOST_TAPS = 2;

const LONG_PRESS_MS = 700;
const TAKE_MONEY = /^(Totale|Da incassare) /;

/** What somebody who serves does at the till. */
export class Waiter {
  private readonly till: TillPage;

  constructor(till: TillPage) {
    this.till = till;
  }

  async tap(...names: (string | RegExp)[]): Promise<void> {
    for (const name of names) await this.till.button(name).click();
  }

  private type = (number: number) => this.tap(...String(number));

  /** The till is through with an order, and shows the tables again. */
  isDone = () => this.till.button('Al banco').waitFor();

  /** Shows the order of a table. A free one asks how many its guests are. */
  async goTo(table: string): Promise<void> {
    await this.till.button(/^(Vai alla sala|Al banco)$/).waitFor();
    const fromStart = this.till.button('Vai alla sala');
    if (await fromStart.isVisible()) await fromStart.click();
    await this.showFloorOf(table);
    await this.tap(table);
  }

  private showFloorOf = (table: string) =>
    this.till.page.getByRole('tab', { name: table.startsWith('V') ? 'Veranda' : 'Sala' }).click();

  async seat({ table, guests }: Party): Promise<void> {
    await this.goTo(table);
    await this.tap(String(guests), 'Apri il tavolo');
    await this.reads(guests, 'Coperto');
  }

  /** Also when another device has told of it only now. */
  seesFree = (table: string) => this.sees(table, 'libero');
  seesTaken = (table: string) => this.sees(table, /^conto aperto/);

  private async sees(table: string, state: string | RegExp): Promise<void> {
    await this.showFloorOf(table);
    await this.till.button(table).click({ delay: LONG_PRESS_MS });
    await this.till.text(state).waitFor({ timeout: 60_000 });
    await this.tap('Chiudi');
  }

  /** A line of the order. */
  reads = (count: number, name: string) => this.till.button(new RegExp(`^${count} ?${name}`)).waitFor();

  async order(wishes: readonly Wish[]): Promise<void> {
    let shown = '';
    for (const { dish, count, choice } of wishes) {
      const { category } = onCard(dish);
      if (category !== shown) await this.tap(category);
      shown = category;
      const isTyped = count > MOST_TAPS;
      if (isTyped) {
        await this.tap('Quantità');
        await this.type(count);
      }
      for (let taps = isTyped ? 1 : count; taps > 0; taps--) {
        await this.tap(new RegExp(`^${dish} ?€`));
        if (choice) await this.tap(new RegExp(`^${choice}`), /^Salva/);
      }
    }
  }

  async send(): Promise<void> {
    await this.tap('Manda in cucina', 'Invia e stampa');
    await this.isDone();
  }

  async bringBill({ table, discount }: Party): Promise<void> {
    await this.goTo(table);
    if (!discount) return;
    await this.tap(`Sconto ${discount.of}`);
    await this.type(discount.of === '€' ? discount.amount * 100 : discount.amount);
    await this.tap('Conferma');
  }

  async takeMoney(party: Party): Promise<void> {
    if (party.parts > 1) {
      await this.split(party);
      await this.takeParts(party.parts);
    } else {
      if (party.first) await this.takeFirst(party.first);
      await this.tap('Contanti');
    }
    await this.isDone();
  }

  async split({ parts, guests }: Party): Promise<void> {
    await this.tap('Cassa', 'Parti uguali');
    for (let more = guests; more > parts; more--) await this.tap('Una parte in meno');
  }

  async takeParts(parts: number): Promise<void> {
    for (let part = 0; part < parts; part++) await this.tap('Avanti', TAKE_MONEY);
  }

  private async takeFirst({ count, of }: NonNullable<Party['first']>): Promise<void> {
    if (of === '€') {
      await this.tap('Cassa', 'Cifra');
      await this.till.page.getByLabel('Cifra (€)').fill(`${count},00`);
    } else {
      await this.tap('Cassa', 'Singoli piatti', 'Togli Coperto');
      for (let picked = 0; picked < count; picked++) await this.tap(`Aggiungi ${of}`);
    }
    await this.tap('Avanti', TAKE_MONEY);
  }

  /** Where the till asks whether something came out. */
  question = () => this.till.button(/^Avvisi: .* da controllare/);

  private async open(answer: string) {
    await this.question().click();
    const answers = this.till.page.getByRole('button', { name: answer, exact: true });
    // Among other alerts it has to be unfolded.
    const folded = this.till.button(/^(?!Avvisi).* da controllare$/);
    await answers.or(folded).last().waitFor();
    if ((await answers.count()) === 0) await folded.click();
    await answers.last().waitFor();
    return answers;
  }

  /** Has the kitchen's sheets printed again. */
  async reprint(): Promise<void> {
    const answers = await this.open('No, ristampa');
    for (let left = await answers.count(); left > 0; left--) {
      await answers.last().click();
      await expect.poll(() => answers.count(), { timeout: 10_000 }).toBeLessThan(left);
    }
    // With the last alert the window has gone by itself.
    const close = this.till.button('Chiudi gli avvisi');
    // Beside the alerts, which may lie over its middle.
    if (await close.isVisible()) await close.click({ position: { x: 4, y: 4 } });
  }

  /** Has found the receipt at the printer, and types what is on it. */
  async findReceipt({ zNumber, number }: Pick<FiscalDocument, 'zNumber' | 'number'>, serial: string): Promise<void> {
    await (await this.open('Controlla')).last().click();
    await this.tap('Sì, è uscito');
    const digits = [zNumber, number].map((part) => String(part).padStart(4, '0')).join('');
    await this.tap(...digits);
    // The till knows it from the printer's last receipt, if there was one.
    const wanted = this.till.page.getByLabel('Matricola della RT');
    if (await wanted.isVisible()) await wanted.fill(serial);
    await this.tap('Registra');
  }
}

/** A device that takes orders for the till in the hall. */
export async function startHandheld(handheld: TillPage): Promise<void> {
  await handheld.signIn('marta');
  for (const choice of ['Altre opzioni', 'Usa come palmare…', 'Usa come palmare'])
    await handheld.button(choice).click();
  await handheld.confirm('Ristorante');
}
