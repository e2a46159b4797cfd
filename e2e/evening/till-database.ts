import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { onTestFinished } from 'vitest';
import { CLOUD_PATHS } from '../../dev/cloud/addresses';
import { openTillDb, TILL_DATABASE } from '../../src/store/db/open-till';
import type { LocalDb } from '../../src/store/local-db';
import type { TillPage } from '../till-page';

// In the browser, SQLite's pool of files gives them names of its own. Each begins with the path that it stands for.
const PATH_BYTES = 512;
const HEADER_BYTES = 4096;

/** Closes the till for the night, and opens what it keeps on its device. */
export async function openTillDatabase({ page, device }: TillPage): Promise<LocalDb> {
  // The till holds its files for itself, so another page of the same place reads them.
  await page.close();
  const reader = await device.newPage();
  await reader.goto(`${CLOUD_PATHS.assets}/pos/app-update-config.json`);
  const files = await reader.evaluate(async () => {
    const found: Uint8Array[] = [];
    async function read(folder: FileSystemDirectoryHandle): Promise<void> {
      for await (const entry of folder.values()) {
        if (entry.kind === 'directory') await read(entry);
        else found.push(new Uint8Array(await (await entry.getFile()).arrayBuffer()));
      }
    }
    await read(await navigator.storage.getDirectory());
    return found;
  });

  const folder = mkdtempSync(join(tmpdir(), 'evening-'));
  for (const file of files) {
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
