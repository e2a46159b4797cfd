import { HttpFailure } from '../../platform/http/send-once';
import { messageOf } from '../../domain/message-of';

/** The printer didn't answer, or not to the end. */
export class RtUnreachableError extends Error {
  /** There wasn't even a connection, so a document that was to go over it is certainly not on paper. */
  readonly neverSent: boolean;

  constructor(message: string, neverSent = false) {
    super(message);
    this.name = 'RtUnreachableError';
    this.neverSent = neverSent;
  }
}

export function unreachable(error: unknown): never {
  throw new RtUnreachableError(messageOf(error), error instanceof HttpFailure && error.kind === 'unsent');
}
