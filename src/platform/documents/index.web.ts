import type { DeleteFolder } from './documents';

export const deleteFolder: DeleteFolder = async (name) => {
  const documents = await navigator.storage.getDirectory();
  await documents.removeEntry(name, { recursive: true }).catch((error: unknown) => {
    if ((error as DOMException).name !== 'NotFoundError') throw error;
  });
};
