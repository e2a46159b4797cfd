import { createServer } from 'node:http';
import { chromium } from 'playwright-core';
import { createPageHandler } from '/work/main/dev/web/page-server.ts';
const server = createServer(createPageHandler('/tmp/spike/web')); await new Promise(r => server.listen(0, r));
const url = `http://localhost:${server.address().port}/`;
const browser = await chromium.launch({ executablePath: '/usr/bin/chromium', args: ['--no-sandbox'] });
const context = await browser.newContext();
const page = await context.newPage();
page.on('console', m => console.log('>', m.text())); page.on('pageerror', e => console.log('!', e));
await page.goto(url);
console.log(await page.evaluate(async () => {
  const { prepareSqlite, openNativeDb } = till;
  const t0 = performance.now();
  await prepareSqlite();
  const out = { prepare: performance.now() - t0 };
  const db = openNativeDb('till.sqlite');
  db.exec('drop table if exists t'); db.exec('create table t(a integer primary key, b text, c, d blob)');
  out.run = db.run('insert into t(b,c,d) values(?,?,?)', ['perché 😀 €', 2**40, new Uint8Array([1,2,3])]);
  out.rows = db.all('select *, typeof(c) from t');
  try { db.run('insert into x values(1)') } catch (e) { out.error = e.message }
  try { db.run('insert into t(a) values(1)') } catch (e) { out.error2 = e.message }
  out.user = db.all('pragma journal_mode');
  db.transaction(() => { for (let i=0;i<1000;i++) db.run('insert into t(b,c) values(?,?)', ['Margherita '+i, i]) });
  const time = (name, f, n=2000) => { for (let i=0;i<200;i++) f(); const t=performance.now(); for (let i=0;i<n;i++) f(); out[name]=((performance.now()-t)/n*1000).toFixed(1)+'us'; };
  time('all one', () => db.all('select * from t where a = ?', [5]));
  time('run in tx', () => {}, 1); 
  db.transaction(() => time('run', () => db.run('update t set c = c + 1 where a = ?', [5])));
  time('tx', () => db.transaction(() => db.run('update t set c = c + 1 where a = ?', [5])), 300);
  db.exec('create table w(' + Array.from({length:15}, (_, i) => 'column_'+i).join() + ')');
  for (let r=0;r<60;r++) db.run('insert into w values(' + Array(15).fill('?').join() + ')', Array.from({length:15}, (_, i) => i%3 ? 'Margherita '+i : i%2 ? i : null));
  time('all 60x15', () => db.all('select * from w'), 1000);
  const big = 'x€'.repeat(3_000_000); 
  let t = performance.now(); db.run('insert into t(b) values(?)', [big]); out.bigWrite = performance.now()-t;
  t = performance.now(); out.bigRead = db.all('select b from t order by a desc limit 1')[0].b === big; out.bigReadMs = performance.now()-t;
  return out;
}));
await browser.close(); server.close();
