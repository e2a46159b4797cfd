import { Directory, File, Paths, UploadType } from 'expo-file-system';
import { messageOf } from '../../domain/message-of';
import { log } from '../log';
import type { ClearCaches, DeleteFolder, DocumentFiles, StoredFile } from './documents';

export const deleteFolder: DeleteFolder = async (name) => {
  const folder = new Directory(Paths.document, name);
  if (folder.exists) folder.delete();
};

export const clearCaches: ClearCaches = async () => {
  for (const entry of Paths.cache.list()) discard(entry);
};

function discard(entry: Directory | File): void {
  try {
    if (entry.exists) entry.delete();
  } catch (error) {
    log.info('documenti: copia di passaggio non cancellata', messageOf(error));
  }
}

function newFile(folder: string, name: string): File {
  const parent = new Directory(Paths.document, folder);
  parent.create({ intermediates: true, idempotent: true });
  return new File(parent, name);
}

/** What fails half way leaves nothing behind. */
async function storedBy(store: (file: File) => Promise<void>, folder: string, name: string): Promise<StoredFile> {
  const file = newFile(folder, name);
  try {
    await store(file);
    return { uri: file.uri, size: file.size };
  } catch (error) {
    discard(file);
    throw error;
  }
}

export const documentFiles: DocumentFiles = {
  async moveInto(folder, name, source) {
    const original = new File(source);
    try {
      // Moved, not copied: a full device has no room for a second one.
      return await storedBy((file) => original.move(file), folder, name);
    } catch (error) {
      discard(original);
      throw error;
    }
  },
  writeBase64: (folder, name, base64) =>
    storedBy(async (file) => file.write(base64, { encoding: 'base64' }), folder, name),
  exists: async (uri) => new File(uri).exists,
  async delete(uri) {
    const file = new File(uri);
    if (file.exists) file.delete();
  },
  /** Android reads the file as it sends it, and gives the part the file's own name on the device. */
  async postForm({ url, fields, file, timeoutMs }) {
    const limit = new AbortController();
    const timer = setTimeout(() => limit.abort(), timeoutMs);
    try {
      const { status } = await new File(file.uri).upload(url, {
        uploadType: UploadType.MULTIPART,
        fieldName: 'file',
        mimeType: file.contentType,
        parameters: Object.fromEntries(fields.map(({ name, value }) => [name, value])),
        signal: limit.signal,
      });
      return status;
    } finally {
      clearTimeout(timer);
    }
  },
};
