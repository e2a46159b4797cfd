import type { CommandKind } from '../../../domain/commands/command-kinds';
import type { CopyKind } from '../../../store/customers/seen-records';
import type { LocalDb } from '../../../store/local-db';
import { UNSETTLED } from '../../outbox/queue/command-state';
import { type QueuedCommand, inputOf } from '../../outbox/queue/queued-command';

/** Which of the till's own copies a command reports. Archiving is the cloud's affair and touches none. */
const COPY_OF_KIND: Partial<Record<string, CopyKind>> = {
  createCustomer: 'customer',
  updateCustomer: 'customer',
  createLiteCustomer: 'customer',
  promoteCustomer: 'customer',
  createContact: 'contact',
  updateContact: 'contact',
  createAddress: 'address',
  updateAddress: 'address',
} satisfies Partial<Record<CommandKind, CopyKind>>;

export interface Subject {
  copy: CopyKind;
  id: string;
}

type Reported = Pick<QueuedCommand, 'kind' | 'variables'>;

/** What the command reports, the record that it is about first. A light customer brings a contact and an address along. */
export function subjectsOf(command: Reported): Subject[] {
  const copy = COPY_OF_KIND[command.kind];
  if (copy === undefined) return [];
  const input = inputOf(command);
  const records: [CopyKind, unknown][] = [
    [copy, input],
    ['contact', input.contact],
    ['address', input.address],
  ];
  return records.flatMap(([of, record]) => {
    const { id } = (record ?? {}) as { id?: unknown };
    return typeof id === 'string' && id !== '' ? [{ copy: of, id }] : [];
  });
}

/** Those of them whose copy says nothing that the cloud still has to hear. */
export function withoutUnsent(db: LocalDb, lane: string | null, subjects: readonly Subject[]): Subject[] {
  const unsent = db
    .all<Reported>(`SELECT kind, variables FROM outbox_command WHERE order_id = ? AND state IN ${UNSETTLED}`, [lane])
    .flatMap(subjectsOf);
  return subjects.filter(({ copy, id }) => !unsent.some((other) => other.copy === copy && other.id === id));
}
