import { DiskError } from '../../store/db/disk-error';
import { DISK_RETRY_MS } from './note-ledger';
import type { StackCore } from './stack-core';

/** For what has to be known or stored before anything prints. Undefined when the stack is stopped first. */
export async function onceDiskIsWell<Result>(
  { sleep, isStopped }: Pick<StackCore, 'sleep' | 'isStopped'>,
  work: () => Result | Promise<Result>,
): Promise<Result | undefined> {
  while (!isStopped()) {
    try {
      return await work();
    } catch (error) {
      if (!(error instanceof DiskError)) throw error;
      await sleep(DISK_RETRY_MS);
    }
  }
  return undefined;
}
