import { openAsBlob } from 'node:fs';
import { copyFile, mkdir, mkdtemp, rm, stat, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { fileURLToPath, pathToFileURL } from 'node:url';
import type { ClearCaches, DeleteFolder, DocumentFiles, StoredFile } from './documents';
import { postBlob } from './post-blob';

let documents: Promise<string> | undefined;

/** What runs here keeps its documents for as long as it runs. */
const openDocuments = () => (documents ??= mkdtemp(join(tmpdir(), 'till-documents-')));

export const deleteFolder: DeleteFolder = async (name) =>
  rm(join(await openDocuments(), name), { recursive: true, force: true });

export const clearCaches: ClearCaches = async () => {};

async function store(folder: string, name: string, write: (path: string) => Promise<void>): Promise<StoredFile> {
  const parent = join(await openDocuments(), folder);
  await mkdir(parent, { recursive: true });
  const path = join(parent, name);
  await write(path);
  return { uri: pathToFileURL(path).href, size: (await stat(path)).size };
}

export const documentFiles: DocumentFiles = {
  async moveInto(folder, name, source) {
    try {
      return await store(folder, name, (path) => copyFile(fileURLToPath(source), path));
    } finally {
      await rm(fileURLToPath(source), { force: true });
    }
  },
  writeBase64: (folder, name, base64) => store(folder, name, (path) => writeFile(path, base64, 'base64')),
  exists: (uri) =>
    stat(fileURLToPath(uri)).then(
      () => true,
      (error: NodeJS.ErrnoException) => {
        if (error.code === 'ENOENT') return false;
        throw error;
      },
    ),
  delete: (uri) => rm(fileURLToPath(uri), { force: true }),
  postForm: async (post) => postBlob(post, await openAsBlob(fileURLToPath(post.file.uri))),
};
