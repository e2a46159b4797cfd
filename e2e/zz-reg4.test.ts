import { appendFileSync, writeFileSync } from 'node:fs';
import { Waiter } from './evening/waiter';
import { dishesOnPaper } from './evening/paper';
import { it } from './till-page';
const S = '/tmp/reg/shots/';
const log = (...w: any[]) => appendFileSync('/tmp/reg/log4.txt', w.map((x) => (typeof x === 'string' ? x : JSON.stringify(x))).join(' ') + '\n');
writeFileSync('/tmp/reg/log4.txt', '');
it('saturday', async ({ openTill, world }) => {
  const lines = () => [...world.cloud.state.orderLines].map((l: any) => `${l.quantity} ${l.name} ${l.status}${l.note ? ' «' + l.note + '»' : ''}`);
  const till = await openTill(1280, 800);
  const bar = await openTill(360, 740, 'cassa-2');
  const [a, b] = [new Waiter(till), new Waiter(bar)];
  const step = async (name: string, run: () => Promise<void>) => { try { await Promise.race([run(), new Promise((_, no) => setTimeout(() => no(new Error('slow')), 25000))]); log('ok', name, lines(), dishesOnPaper(world)); } catch (e) { log('FAILED', name, String(e).slice(0, 300)); }
    await till.page.screenshot({ path: `${S}q-${name}-a.png` }); await bar.page.screenshot({ path: `${S}q-${name}-b.png` }); };
  await till.start();
  await bar.signIn('marta');
  await bar.chooseTill('Cassa bar');
  await a.goTo('1');
  await a.tap('2', 'Apri il tavolo');
  await a.reads(2, 'Coperto');
  await a.tap(/^Polpo e patate ?€/, /^Cappon magro ?€/, /^Panissa fritta ?€/);
  await till.page.waitForTimeout(1500);
  await b.goTo('1');
  await b.reads(1, 'Panissa fritta');
  await a.tap('Manda in cucina', 'Invia e stampa');
  await till.page.waitForTimeout(1000);
  await a.goTo('1'); await a.reads(2, 'Coperto');
  await step('offline-both', async () => {
    bar.network = 'silent';
    await b.tap(/^Insalata di mare ?€/, /^Insalata di mare ?€/);
    await a.tap(/^Polpo e patate ?€/);
    await bar.page.waitForTimeout(1000);
    await b.tap('Manda in cucina', 'Invia e stampa');
    await bar.page.waitForTimeout(500);
    bar.network = 'on';
    await till.page.waitForTimeout(6000);
  });
  await step('paid-elsewhere', async () => {
    log(lines());
    await till.button(/^1 ?Polpo e patate/).last().click();
    await till.page.waitForTimeout(600);
    await b.goTo('1'); await b.reads(2, 'Coperto');
    await bar.page.getByRole('tab', { name: 'Tastierino' }).click();
    await a.tap('Modificatori');
    await b.tap('Contanti');
    await till.page.waitForTimeout(3000);
  });
});
