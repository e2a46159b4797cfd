import { DiskError } from '../../../src/store/db/disk-error';

/** Starts an app. Where a full disk keeps it from coming up, somebody sees that and opens it again. */
export const comeUp = (run: () => void, openAgain: () => void) => (): void => {
  try {
    run();
  } catch (error) {
    if (!(error instanceof DiskError)) throw error;
    openAgain();
  }
};
