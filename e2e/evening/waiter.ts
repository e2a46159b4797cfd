import type { TillPage } from '../till-page';
import { onCard } from './parties';
import type { Party, Wish } from './parties';

/** Typing a number is quicker than tapping a dish more often than this. */
const MOST_TAPS = 2;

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

  private leaves = () => this.till.button('Vai al banco').waitFor();

  /** Whether the till wants to know of a sheet or a receipt if it came out. */
  isAsked = () => this.till.button(/^Avvisi: .* da controllare/);

  async answers(answer: 'No, ristampa' | 'Sì, è uscito'): Promise<void> {
    await this.tap(/^Avvisi/);
    const question = this.till.button(/ da controllare$/);
    await question.waitFor();
    // Among other alerts it has to be unfolded.
    if (!(await this.till.button(answer).isVisible())) await question.click();
    await this.tap(answer, 'Chiudi gli avvisi');
  }

  /** Shows the order of a table. A free one asks how many its guests are. */
  goTo = (table: string) => this.tap('Vai al banco', /^Banco/, table);

  async seat({ table, guests }: Party): Promise<void> {
    await this.goTo(table);
    await this.tap(String(guests), 'Apri il tavolo');
    await this.reads(guests, 'Coperto');
  }

  /** The order has so many of it. */
  reads = (count: number, line: string) => this.till.button(new RegExp(`^${count} ?${line}`)).waitFor();

  async order(wishes: readonly Wish[]): Promise<void> {
    for (const { dish, count, choice } of wishes) {
      await this.tap(onCard(dish).category);
      const isTyped = count > MOST_TAPS;
      if (isTyped) {
        await this.tap('Quantità');
        await this.type(count);
      }
      for (let tapped = 0; tapped < (isTyped ? 1 : count); tapped++) {
        await this.tap(new RegExp(`^${dish} ?€`));
        if (choice) await this.tap(new RegExp(`^${choice}`), /^Salva/);
      }
    }
  }

  async send(): Promise<void> {
    await this.tap('Manda in cucina', 'Invia e stampa');
    await this.leaves();
  }

  async discount({ discount }: Party): Promise<void> {
    if (!discount) return;
    await this.tap(`Sconto ${discount.of}`);
    await this.type(discount.of === '€' ? discount.amount * 100 : discount.amount);
    await this.tap('Conferma');
  }

  async takeMoney({ pay, guests }: Party): Promise<void> {
    const [, count, what] = /^(\d+) (.+?)( first)?$/.exec(pay) ?? [];
    if (what === 'parts') {
      await this.split(Number(count), guests);
      await this.takeParts(Number(count));
    } else {
      if (what) await this.takeFirst(Number(count), what);
      await this.tap('Contanti');
    }
    await this.leaves();
  }

  async split(parts: number, guests: number): Promise<void> {
    await this.tap('Cassa', 'Parti uguali');
    for (let fewer = parts; fewer < guests; fewer++) await this.tap('Una parte in meno');
  }

  async takeParts(parts: number): Promise<void> {
    for (let part = 0; part < parts; part++) await this.tap('Avanti', TAKE_MONEY);
  }

  /** Somebody pays for themselves, by amount or by dish, and leaves the rest to the others. */
  private async takeFirst(count: number, what: string): Promise<void> {
    if (what === '€') {
      await this.tap('Cassa', 'Cifra');
      await this.till.page.getByLabel('Cifra (€)').fill(`${count},00`);
    } else {
      await this.tap('Cassa', 'Singoli piatti', 'Togli Coperto');
      for (let picked = 0; picked < count; picked++) await this.tap(`Aggiungi ${what}`);
    }
    await this.tap('Avanti', TAKE_MONEY);
  }
}
