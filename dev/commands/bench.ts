import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { backgroundPaths, firstStart, openLargestOrder, queuePaths, readingPaths } from '../bench/hot-paths';
import { compare } from '../bench/compare';
import { listPaths } from '../bench/list-paths';
import type { HotPath } from '../bench/compare';
import { openLargeTill } from '../bench/large-till';

const log = console.info;
console.info = () => {};
const folder = mkdtempSync(join(tmpdir(), 'till-'));
try {
  log('Preparo una cassa con 50.000 conti chiusi, 5.000 prodotti e 20.000 clienti…');
  const { db, cloud } = await openLargeTill(folder);
  const orderId = openLargestOrder(db);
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
      log(`${ms(bareMs)}${ms(pathMs)}${(pathMs / bareMs).toFixed(2).padStart(8)}  ${path.name}`);
    }
  }
  db.close();
} finally {
  rmSync(folder, { recursive: true });
}

function ms(time: number): string {
  return `${time.toFixed(3)} ms`.padStart(12);
}
