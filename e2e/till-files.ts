import type { TillPage } from './till-page';

/** Closes the till, and answers all files that it keeps on its device. */
export async function readTillFiles({ page, device }: TillPage): Promise<Uint8Array[]> {
  // The till holds its files for itself, so another page of the same place reads them.
  await page.close();
  const reader = await device.newPage();
  await reader.goto('/metadata.json');
  return reader.evaluate(async () => {
    const files: Uint8Array[] = [];
    async function read(folder: FileSystemDirectoryHandle): Promise<void> {
      for await (const entry of folder.values()) {
        if (entry.kind === 'directory') await read(entry);
        else files.push(new Uint8Array(await (await entry.getFile()).arrayBuffer()));
      }
    }
    await read(await navigator.storage.getDirectory());
    return files;
  });
}
