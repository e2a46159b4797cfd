/** What people read where it came to nothing because of the disk. */
export const DISK_TEXT = 'La memoria del dispositivo è piena o occupata. Libera spazio e riprova.';

const listeners = new Set<() => void>();

/**
 * The disk is full or its file is busy: nothing was stored, and nothing is known of what was asked. No answer, no refusal
 * and no empty list: whoever catches everything lets this one pass, or keeps what it was about until it can be written.
 */
export class DiskError extends Error {
  override readonly name = 'DiskError';

  /** `why` is what SQLite says of it. */
  constructor(why: unknown) {
    super('la memoria del dispositivo è piena o occupata', { cause: why });
    for (const listener of listeners) listener();
  }
}

/** Tells of each that comes up, whoever catches it. */
export const onDiskError = (listener: () => void): void => void listeners.add(listener);

/** Why something came to nothing: the disk, or else what is usually wrong there. */
export const diskTextOr = (error: unknown, otherwise: string): string =>
  error instanceof DiskError ? DISK_TEXT : otherwise;

/** What SQLite says of its file. Every platform passes the text on, and each has numbers of its own. */
const OF_THE_DISK =
  /database or disk is full|database (table )?is locked|disk I\/O error|unable to open database file/i;

export const isOfTheDisk = (error: unknown): boolean => OF_THE_DISK.test(String(error));

export const diskErrorOf = (error: unknown): unknown =>
  error instanceof DiskError || !isOfTheDisk(error) ? error : new DiskError(error);
