import type { PermissionKey } from '../../src/domain/permission-keys';
import type { CloudContext, CloudEvent } from './context';
import type { Needs } from './identity/access';

/**
 * A root field. Answers are made at once, never promised: that is what lets a mutation be undone as a whole.
 * The permission is asked for at the location that the arguments name (`locationId`, or that of `input`);
 * null lets in whoever may be at that location at all.
 */
export interface RootField<Args = never> {
  needs: Needs;
  resolve(args: Args, context: CloudContext): unknown;
}

/** What one part of the cloud answers, by the names of the schema's root fields. */
export interface CloudModule {
  Query?: Record<string, RootField>;
  Mutation?: Record<string, RootField>;
  /** The permission it takes to be told; `context.publish` does the telling. */
  Subscription?: Partial<Record<CloudEvent, PermissionKey>>;
}
