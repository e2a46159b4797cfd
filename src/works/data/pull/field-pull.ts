import type { GraphqlExecutor } from '../../../api/graphql-executor';
import type { DocumentFiles } from '../../../platform/documents/documents';
import { log } from '../../../platform/log';
import type { LocalDb } from '../../../store/local-db';

export interface FieldPull {
  db: LocalDb;
  execute: GraphqlExecutor['execute'];
  /** Where the photos of works are kept. */
  files: Pick<DocumentFiles, 'delete'>;
  locationId: string;
  timeZone: string;
  now(): Date;
  /** Whether the location's assets are pulled too. */
  assets: boolean;
  /** Who is at work; null when nobody is. */
  activeUserId(): string | null;
  /** Called when gestures that were set aside may leave again. */
  onResumed(): void;
}

export interface Asking {
  execute: GraphqlExecutor['execute'];
  /** A step that a pull can do without: the device goes on with what it has. Undefined when it failed. */
  attempt<Result>(failure: string, step: () => Promise<Result>, id?: string): Promise<Result | undefined>;
}

/**
 * Asks the cloud as long as the same person is at work. What comes after somebody else has taken over the device fails,
 * or one person's works would be stored as the other's.
 */
export function askingAs({ execute, activeUserId }: FieldPull): Asking {
  const userId = activeUserId();
  const demandSameUser = () => {
    if (activeUserId() !== userId) throw new Error('another account is at work now');
  };
  return {
    async execute(...question) {
      const answer = await execute(...question);
      demandSameUser();
      return answer;
    },
    async attempt(failure, step, id) {
      try {
        return await step();
      } catch (error) {
        demandSameUser();
        log.warn(failure, { id, message: String(error) });
        return undefined;
      }
    },
  };
}
