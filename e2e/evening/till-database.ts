import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { onTestFinished } from 'vitest';
import { openTillDb, TILL_DATABASE } from '../../src/store/db/open-till';
import type { LocalDb } from '../../src/store/local-db';
import { readTillFiles } from '../till-files';
import type { TillPage } from '../till-page';

// In the browser, SQLite's pool of files gives them names of its own. Each begins with the path that it stands for.
const PATH_BYTES = 512;
const HEADER_BYTES = 4096;

/** Closes the till for the night, and opens what it keeps on its device. */
export async function openTillDatabase(till: TillPage): Promise<LocalDb> {
  const folder = mkdtempSync(join(tmpdir(), 'evening-'));
  for (const file of await readTillFiles(till)) {
    const [path] = Buffer.from(file.subarray(0, PATH_BYTES)).toString().split('\0');
    if (path) writeFileSync(join(folder, path), file.subarray(HEADER_BYTES));
  }
  const db = openTillDb(TILL_DATABASE, folder);
  onTestFinished(() => {
    db.close();
    rmSync(folder, { recursive: true });
  });
  return db;
}
