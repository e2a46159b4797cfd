import { DiskError } from '../../store/db/disk-error';

/** What the operator reads when no pre-bill has come out. */
export const preBillFailure = (error: unknown): string =>
  (error instanceof Error && !(error instanceof DiskError) && error.message) ||
  'Non è stato possibile stampare il preconto. Riprova.';
