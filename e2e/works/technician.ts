import type { TillPage } from '../till-page';

const shown = { visible: true };

/** A work as the technician finds it. */
export interface Job {
  title: string;
  /** The codes on its assets. */
  assets?: readonly string[];
  /** Somebody asks how the water is connected, and for a picture. */
  isAssembly?: boolean;
}

/** What somebody told of a job. */
export interface Told {
  /** As the phone showed them: "7 mar, 09:00 – 7 mar, 09:30". */
  hours: string[];
  notes: string[];
  photos: number;
}

/** The hands of somebody on the road, and what they told of the day. */
export class Technician {
  readonly phone: TillPage;
  /** By the title of the job. */
  readonly told = new Map<string, Told>();
  private title = '';

  constructor(phone: TillPage) {
    this.phone = phone;
  }

  button = (name: string | RegExp) => this.phone.page.getByRole('button', { name, exact: true }).filter(shown).last();
  private heading = (name: string) => this.phone.page.getByRole('heading', { name, exact: true }).filter(shown).last();
  private type = (field: string, text: string) =>
    this.phone.page.getByRole('textbox', { name: field, exact: true }).filter(shown).last().fill(text);

  press = (name: string | RegExp) => this.button(name).click();

  private async pressAt(heading: string, ...names: (string | RegExp)[]): Promise<void> {
    await this.heading(heading).waitFor();
    for (const name of names) await this.press(name);
  }

  async open({ title }: Job): Promise<void> {
    await this.press(new RegExp(`^\\d+\\. ${title}$`));
    await this.heading(title).waitFor();
    this.title = title;
    if (!this.told.has(title)) this.told.set(title, { hours: [], notes: [], photos: 0 });
  }

  private get here(): Told {
    return this.told.get(this.title)!;
  }

  /** Opens one of the cards of a job. */
  async openCard(name: string): Promise<void> {
    const card = this.phone.page.getByText(name, { exact: true }).filter(shown).last();
    await card.locator('xpath=ancestor::*[.//*[starts-with(@role, "button")]][1]').getByRole('button').last().click();
  }

  /** The whole job, from its page back to the list of the day. */
  async finish({ title, assets, isAssembly }: Job): Promise<void> {
    await this.press('Compila');
    if (assets) await this.readAssets(assets);
    await this.pressAt('Cosa hai fatto e quanto', 'Avanti');
    if (isAssembly) await this.answer('Rubinetto');
    await this.tellHours();
    await this.writeNote(`${title}: provato`);
    if (isAssembly) await this.addPhoto();
    else await this.pressAt('Foto', 'Avanti');
    await this.pressAt('Firma del cliente', 'Salta');
    await this.pressAt('Tutto giusto?', 'Fatto');
    await this.pressAt(title, 'Indietro');
  }

  /** From the page of a job on which nothing is missing. */
  async close(): Promise<void> {
    await this.press('Fatto');
    // Just after midnight the hours they have told are those of yesterday.
    const nothingToday = this.button('No, nient’altro');
    await nothingToday.or(this.heading('Tutto giusto?')).waitFor();
    if (await nothingToday.isVisible()) await nothingToday.click();
    await this.pressAt('Tutto giusto?', 'Fatto');
  }

  async readAssets(codes: readonly string[]): Promise<void> {
    for (const code of codes) {
      await this.press('Scrivi');
      await this.type('Codice del bene', code);
      await this.press('Usa');
      await this.heading(code).waitFor();
      if (await this.button('Scatta').isVisible()) await this.shoot('Scatta');
      if (await this.button('Sì').isVisible()) await this.press('Sì');
      await this.press('Salva');
    }
    await this.press('Avanti');
  }

  async answer(option: string): Promise<void> {
    await this.pressAt('Attacco dell’acqua', option);
    await this.pressAt('Il tuo rapporto', 'Avanti');
  }

  /** The phone proposes the last hour. It was half an hour, and some time before the job that was told last. */
  async tellHours(): Promise<void> {
    await this.heading('Quanto ci hai messo?').waitFor();
    const bounds: string[] = [];
    for (const [bound, steps] of [
      ['Dalle', this.told.size * 3],
      ['Alle', this.told.size * 3 + 2],
    ] as const) {
      const field = new RegExp(`^${bound}: `);
      await this.press(field);
      for (let step = 0; step < steps; step++) await this.press('Ora prima');
      await this.press('Fatto');
      bounds.push((await this.button(field).getAttribute('aria-label'))!.replace(field, ''));
    }
    this.here.hours.push(bounds.join(' – '));
    await this.press('Avanti');
  }

  async writeNote(body: string): Promise<void> {
    await this.heading('Vuoi aggiungere qualcosa?').waitFor();
    await this.type('Nota', body);
    await this.press(/^Anche nel rapporto/);
    this.here.notes.push(body);
    await this.press('Avanti');
  }

  async addPhoto(): Promise<void> {
    await this.heading('Vuoi aggiungere foto?').waitFor();
    await this.shoot(/^(Scatta|Aggiungi)$/);
    await this.press('Avanti');
  }

  private async shoot(opener: string | RegExp): Promise<void> {
    const { page } = this.phone;
    const dialog = page.getByText('Scatta una foto', { exact: true }).filter(shown);
    await this.press(opener);
    await dialog.waitFor();
    // Nobody shoots before they see something.
    await page.waitForFunction(() => [...document.querySelectorAll('video')].some((video) => video.readyState > 2));
    await this.press('Scatta');
    await dialog.waitFor({ state: 'detached' });
    this.here.photos++;
  }
}
