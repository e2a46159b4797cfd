import { Waiter } from './evening/waiter';
import { it } from './till-page';
import type { TillPage } from './till-page';

it('looks', { timeout: 600_000 }, async ({ openTill, world }) => {
  const hall = await openTill();
  const handheld = await openTill(360, 740, 'palmare');
  const logs: string[] = [];
  handheld.device.on('console', (m) => void logs.push(`P ${m.text()}`.slice(0, 200)));
  hall.device.on('console', (m) => void logs.push(`H ${m.text()}`.slice(0, 200)));
  let shot = 0;
  const shoot = async (till: TillPage, name: string) => {
    await till.page.waitForTimeout(300);
    await till.page.screenshot({ path: `/tmp/three/look/${String(++shot).padStart(2, '0')}-${name}.png` });
    logs.push(`--- ${name}`);
  };
  const tapTwice = async (till: TillPage, name: string | RegExp) => {
    await till.button(name).click();
    await till.page.waitForTimeout(90);
    await till.page.mouse.down();
    await till.page.mouse.up();
  };
  const mother = world.lan.device('');
  const sheets = () => [...world.devices.ticketPrinters.values()].flatMap(({ sheets: s }) => s).length;
  try {
    await hall.start();
    await handheld.signIn('marta');
    for (const choice of ['Altre opzioni', 'Usa come palmare…']) await handheld.button(choice).click();
    await shoot(handheld, 'ask-handheld');
    await tapTwice(handheld, 'Usa come palmare');
    await shoot(handheld, 'choose');
    await handheld.confirm('Ristorante');
    const waiter = new Waiter(handheld);
    await handheld.button(/: Collegato a Cassa sala/).waitFor();
    await shoot(handheld, 'home');
    await handheld.button('Vai alla sala').click();
    await shoot(handheld, 'floor');
    await waiter.tap('1', '2');
    await tapTwice(handheld, 'Apri il tavolo');
    await waiter.reads(2, 'Coperto');
    await waiter.tap('Antipasti');
    await tapTwice(handheld, /^Polpo e patate ?€/);
    await shoot(handheld, 'dish-twice');
    await waiter.tap('Manda in cucina');
    await tapTwice(handheld, 'Invia e stampa');
    await waiter.isDone();
    await shoot(handheld, 'sent');
    logs.push(`sheets ${sheets()}`);

    // She hangs while the waiter sends.
    mother.setFault('silent');
    await waiter.tap('1', 'Antipasti', /^Acciughe ripiene ?€/);
    await waiter.tap('Manda in cucina', 'Invia e stampa');
    await shoot(handheld, 'mother-hangs');
    await handheld.page.waitForTimeout(3000);
    await shoot(handheld, 'mother-hangs-3s');
    await handheld.page.waitForTimeout(6000);
    await shoot(handheld, 'mother-hangs-9s');
    logs.push(`sheets ${sheets()}`);
    mother.setFault(null);

    // Nothing at all is reached.
    mother.setFault('out of reach');
    handheld.network = 'off';
    await handheld.page.waitForTimeout(1000);
    const back = handheld.button('Torna alla sala');
    if (await back.isVisible()) await back.click();
    await shoot(handheld, 'nothing');
    await waiter.goTo('2');
    await waiter.tap('2', 'Apri il tavolo');
    await waiter.tap('Primi', /^Gnocchi al pesto ?€/);
    await waiter.tap('Manda in cucina');
    await tapTwice(handheld, 'Invia e stampa');
    await shoot(handheld, 'nothing-sent');
    await handheld.page.waitForTimeout(5000);
    await shoot(handheld, 'nothing-sent-5s');
    await handheld.button(/^Stato della sincronizzazione/).click();
    await shoot(handheld, 'nothing-dialog');
    await handheld.page.keyboard.press('Escape');
    mother.setFault(null);
    handheld.network = 'on';
    await handheld.button(/: Collegato a Cassa sala/).waitFor();
    await handheld.page.waitForTimeout(2000);
    await shoot(handheld, 'back');
    await shoot(hall, 'hall-home');
    await new Waiter(hall).tap('Vai alla sala');
    await shoot(hall, 'hall-floor');
    logs.push(`sheets ${sheets()}`);
    // Both at the same table.
    await new Waiter(hall).tap('2');
    await shoot(hall, 'hall-table');
    // Back and forth between tables while the handheld does the same.
    const bar = await openTill(1280, 800, 'cassa-2');
    await bar.signIn('marta');
    await bar.chooseTill('Cassa bar');
    await new Waiter(bar).goTo('2');
    // All three add to one table at once.
    await Promise.all([
      new Waiter(bar).tap('Primi', /^Trofie al pesto ?€/, 'Manda in cucina', 'Invia e stampa'),
      new Waiter(hall).tap('Primi', /^Mandilli al pesto ?€/, 'Manda in cucina', 'Invia e stampa'),
      waiter.tap('Secondi', /^Fritto misto ?€/, 'Manda in cucina', 'Invia e stampa'),
    ]);
    for (const till of [bar, hall, handheld]) await new Waiter(till).isDone();
    await handheld.page.waitForTimeout(2500);
    for (const till of [bar, hall, handheld]) await till.button('2').click();
    for (const till of [bar, hall, handheld]) await shoot(till, 'same-table');
    logs.push(`sheets ${sheets()}`);
    await bar.page.waitForTimeout(500);
    await hall.die();
    await bar.device.clock.setSystemTime(Date.now() + 180_000);
    await bar.button('Trasferisci l’hub').waitFor({ timeout: 60_000 });
    await shoot(bar, 'hub-silent');
    await tapTwice(bar, 'Trasferisci l’hub');
    await shoot(bar, 'hub-taken');
    await hall.launch();
    await hall.button('Ho capito').waitFor({ timeout: 60_000 });
    await shoot(hall, 'hub-moved');
  } catch (error) {
    await shoot(handheld, 'failed');
    await shoot(hall, 'failed-hall');
    throw error;
  } finally {
    (await import('node:fs')).writeFileSync('/tmp/three/look/log', logs.join('\n'));
  }
});
