import type { GraphqlExecutor } from '../../api/graphql-executor';
import type { LocalDb } from '../../store/local-db';
import type { FormNotice } from '../company-data/company-data';
import type { DuplicateMatch } from '../saving/duplicate-online';
import type { CustomerDraft } from './customer-draft';

export interface CustomerFormPlace {
  db: LocalDb;
  locationId: string;
  executor: GraphqlExecutor;
  /** Commands are waiting to leave. */
  onQueued(): void;
  /** Gets the customer saved, or the one who turned out to be meant. */
  onSaved(customerId: string): void;
}

export interface CustomerFormState {
  draft: CustomerDraft;
  notice: FormNotice | null;
  errorText: string | null;
  /** Whom to update, if the operator agrees. */
  question: DuplicateMatch | null;
  isLookingUp: boolean;
  isReadingCard: boolean;
  /** Saving waits for the search for the same customer. */
  isChecking: boolean;
}
