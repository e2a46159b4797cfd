/*
 * Measures the till's hot paths against bare SQL, or with --page the waits on a slowed-down till
 * against their limits. Both modes print a table, and --products sets the number of products for
 * either. The comparison opens one large till in a temporary folder and times the groups of paths
 * on it in turn.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { parseArgs } from 'node:util';
import { backgroundPaths, firstStart, openLargestOrder, queuePaths, readingPaths } from '../bench/hot-paths';
import { compare, type HotPath } from '../bench/compare';
import { listPaths } from '../bench/list-paths';
import { openLargeTill } from '../bench/large-till';
import { waitsOnSlowTill } from '../bench/slow-till';
import { MANY_PRODUCTS } from '../cloud/demo/large';
import { buildPage } from '../web/build-page';

const { values } = parseArgs({
  options: { page: { type: 'boolean', default: false }, products: { type: 'string', default: String(MANY_PRODUCTS) } },
});
const products = Number(values.products);

const log = console.info;
// Silences what the measured code logs this way; log was taken just before and still prints the
// table.
console.info = () => {};
await (values.page ? timePage() : compareHotPaths());
process.exit();

/** Each hot path beside the SQL that it can't do without. */
async function compareHotPaths(): Promise<void> {
  const folder = mkdtempSync(join(tmpdir(), 'till-'));
  try {
    log(`Preparo una cassa con 50.000 conti chiusi, ${products} prodotti e 20.000 clienti…`);
    const { db, cloud } = await openLargeTill(folder, products);
    const orderId = openLargestOrder(db);
    // Functions, so that a group is prepared when its turn comes and not before the earlier ones
    // are timed.
    const groups: (() => HotPath[] | Promise<HotPath[]>)[] = [
      () => readingPaths(db, orderId),
      () => listPaths(db),
      () => backgroundPaths(db, orderId),
      () => queuePaths(db, cloud),
      () => firstStart(folder),
    ];
    log(`\n${'solo SQL'.padStart(12)}${'cassa'.padStart(12)}${'volte'.padStart(8)}`);
    for (const paths of groups) {
      for (const path of await paths()) {
        const { pathMs, bareMs } = await compare(db, path);
        // The last figure is how many times as long the till takes: 3 ms over 2 ms of SQL prints
        // 1.50.
        log(`${ms(bareMs, 3)}${ms(pathMs, 3)}${(pathMs / bareMs).toFixed(2).padStart(8)}  ${path.name}`);
      }
    }
    db.close();
  } finally {
    rmSync(folder, { recursive: true });
  }
}

/** What somebody waits for at a cheap tablet, beside the longest that it may take. */
async function timePage(): Promise<void> {
  log(`Apro una cassa con ${products} prodotti su un processore sei volte più lento: ci vogliono circa dieci minuti.`);
  log(`\n${'al massimo'.padStart(12)}${'cassa'.padStart(12)}`);
  for await (const wait of waitsOnSlowTill(buildPage(), products))
    log(`${ms(wait.limitMs)}${ms(wait.ms)}  ${wait.name}`);
}

/**
 * Pads to the 12 characters of the headings: 2.5 with 3 decimals gives "2.500 ms" after four
 * spaces.
 */
function ms(time: number, decimals = 0): string {
  return `${time.toFixed(decimals)} ms`.padStart(12);
}
