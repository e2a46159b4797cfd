import { Directory, Paths } from 'expo-file-system';
import type { DeleteFolder } from './documents';

export const deleteFolder: DeleteFolder = async (name) => {
  const folder = new Directory(Paths.document, name);
  if (folder.exists) folder.delete();
};
