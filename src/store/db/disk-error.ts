/**
 * The disk is full or its file is busy: nothing was stored, and nothing is known of what was asked. No answer, no refusal
 * and no empty list: whoever catches everything lets this one pass, or keeps what it was about until it can be written.
 */
export class DiskError extends Error {
  override readonly name = 'DiskError';
}

/** What SQLite says of its file. Every platform passes the text on, and each has numbers of its own. */
const OF_THE_DISK =
  /database or disk is full|database (table )?is locked|disk I\/O error|unable to open database file/i;

export const isOfTheDisk = (error: unknown): boolean => OF_THE_DISK.test(String(error));

export const diskErrorOf = (error: unknown): unknown =>
  error instanceof DiskError || !isOfTheDisk(error) ? error : new DiskError(String(error), { cause: error });
