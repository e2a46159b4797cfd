import { log } from '../../../platform/log';
import { markRetryWithoutField } from '../../outbox/queue/command-moves';
import type { RefusalReading } from './refusal';

/** An older cloud knows no courses: better the dish without its course than no dish. */
export const readUnknownCourseField: RefusalReading = ({ db, command: { id, orderId }, error }) => {
  if (!error.message.includes('Field "courseItemId" is not defined by type "AddOrderItemInput"')) return null;
  log.warn('sync: API senza segue, il piatto riparte senza courseItemId', { id, orderId });
  markRetryWithoutField(db, id, 'courseItemId', error.message);
  return 'retried';
};
