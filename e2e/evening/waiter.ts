import type { TillPage } from '../till-page';
import { onCard } from './parties';
import type { Party, Wish } from './parties';

/** Typing a number is quicker than tapping a dish more often than this. */
const TAPS = 2;

const TAKE_MONEY = /^(Totale|Da incassare) /;

/** What somebody who serves does at the till. */
export class Waiter {
  private readonly till: TillPage;

  constructor(till: TillPage) {
    this.till = till;
  }

  private async tap(...names: (string | RegExp)[]): Promise<void> {
    for (const name of names) await this.till.button(name).click();
  }

  private type = (number: number) => this.tap(...String(number));

  /** To the order of a table; a free one asks how many its guests are. */
  private goTo = (table: string) => this.tap('Vai al banco', /^Banco/, table);

  private isHome = () => this.till.button('Vai al banco').waitFor();

  async seat({ table, guests }: Party): Promise<void> {
    await this.goTo(table);
    await this.tap(String(guests), 'Apri il tavolo');
    await this.till.button(/Coperto/).waitFor();
  }

  async order(wishes: readonly Wish[]): Promise<void> {
    for (const { dish, count, choice } of wishes) {
      await this.tap(onCard(dish).category);
      const tapDish = async () => {
        await this.tap(new RegExp(`^${dish} ?€`));
        if (choice) await this.tap(new RegExp(`^${choice}`), /^Salva/);
      };
      if (count > TAPS) {
        await this.tap('Quantità');
        await this.type(count);
        await tapDish();
      } else {
        for (let tapped = 0; tapped < count; tapped++) await tapDish();
      }
    }
  }

  async send(): Promise<void> {
    await this.tap('Manda in cucina', 'Invia e stampa');
    await this.isHome();
  }

  async serve(party: Party, round: number): Promise<void> {
    if (round === 0) await this.seat(party);
    else await this.goTo(party.table);
    await this.order(party.rounds[round]!);
    await this.send();
  }

  async bill({ table, guests, discount, pay }: Party): Promise<void> {
    await this.goTo(table);
    if (discount) {
      await this.tap(`Sconto ${discount.of}`);
      await this.type(discount.of === '€' ? discount.amount * 100 : discount.amount);
      await this.tap('Conferma');
    }
    const [, parts] = /^(\d+) parts$/.exec(pay) ?? [];
    if (parts) await this.takeParts(Number(parts), guests);
    else await this.takeAll(pay);
    await this.isHome();
  }

  private async takeAll(pay: string): Promise<void> {
    const [, count, what] = /^(\d+) (.+) first$/.exec(pay) ?? [];
    if (what === '€') {
      await this.tap('Cassa', 'Cifra');
      await this.till.page.getByLabel('Cifra (€)').fill(`${count},00`);
      await this.tap('Avanti', TAKE_MONEY);
    } else if (what) {
      await this.tap('Cassa', 'Singoli piatti', 'Togli Coperto');
      for (let picked = 0; picked < Number(count); picked++) await this.tap(`Aggiungi ${what}`);
      await this.tap('Avanti', TAKE_MONEY);
    }
    await this.tap('Contanti');
  }

  private async takeParts(parts: number, guests: number): Promise<void> {
    await this.tap('Cassa', 'Parti uguali');
    for (let fewer = parts; fewer < guests; fewer++) await this.tap('Una parte in meno');
    for (let part = 0; part < parts; part++) await this.tap('Avanti', TAKE_MONEY);
  }
}
