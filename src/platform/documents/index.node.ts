import type { DeleteFolder } from './documents';

/** Nothing that runs here keeps documents. */
export const deleteFolder: DeleteFolder = async () => {};
