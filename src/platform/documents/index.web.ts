import type { ClearCaches, DeleteFolder, DocumentFiles, StoredFile } from './documents';
import { postBlob } from './post-blob';

const isNotFound = (error: unknown) => (error as DOMException).name === 'NotFoundError';

const openDocuments = () => navigator.storage.getDirectory();

async function removeFrom(folder: FileSystemDirectoryHandle, name: string): Promise<void> {
  await folder.removeEntry(name, { recursive: true }).catch((error: unknown) => {
    if (!isNotFound(error)) throw error;
  });
}

export const deleteFolder: DeleteFolder = async (name) => removeFrom(await openDocuments(), name);

/** A page holds what its camera takes in its own memory. */
export const clearCaches: ClearCaches = async () => {};

/** A file's address is its folder and its name. */
async function openFolderOf(uri: string, options?: FileSystemGetDirectoryOptions) {
  const [folder = '', name = ''] = uri.split('/');
  return { folder: await (await openDocuments()).getDirectoryHandle(folder, options), name };
}

async function read(uri: string): Promise<File> {
  const { folder, name } = await openFolderOf(uri);
  return (await folder.getFileHandle(name)).getFile();
}

async function write(uri: string, content: Blob): Promise<StoredFile> {
  const { folder, name } = await openFolderOf(uri, { create: true });
  const file = await folder.getFileHandle(name, { create: true });
  const stream = await file.createWritable();
  await stream.write(content);
  await stream.close();
  return { uri, size: content.size };
}

const fetched = async (source: string) => (await fetch(source)).blob();

export const documentFiles: DocumentFiles = {
  moveInto: async (folder, name, source) => write(`${folder}/${name}`, await fetched(source)),
  writeBase64: async (folder, name, base64) =>
    write(`${folder}/${name}`, await fetched(`data:application/octet-stream;base64,${base64}`)),
  exists: (uri) =>
    read(uri).then(
      () => true,
      (error: unknown) => {
        if (isNotFound(error)) return false;
        throw error;
      },
    ),
  async delete(uri) {
    try {
      const { folder, name } = await openFolderOf(uri);
      await removeFrom(folder, name);
    } catch (error) {
      if (!isNotFound(error)) throw error;
    }
  },
  postForm: async (post) => postBlob(post, await read(post.file.uri)),
};
