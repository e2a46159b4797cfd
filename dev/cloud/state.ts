import { assetRecords } from './assets/records';
import { cardRecords } from './cards/records';
import { catalogueRecords } from './catalogue/records';
import { customerRecords } from './customers/records';
import { deviceRecords } from './devices/records';
import { documentRecords } from './documents/records';
import { fileRecords } from './files/records';
import { floorRecords } from './floor/records';
import { identityRecords } from './identity/records';
import { loyaltyRecords } from './loyalty/records';
import { orderRecords } from './orders/records';
import { Records } from './records';
import { reservationRecords } from './reservations/records';
import { voucherRecords } from './vouchers/records';
import { workRecords } from './works/records';

const newState = () => ({
  ...identityRecords(),
  ...catalogueRecords(),
  ...floorRecords(),
  ...customerRecords(),
  ...deviceRecords(),
  ...cardRecords(),
  ...orderRecords(),
  ...documentRecords(),
  ...reservationRecords(),
  ...loyaltyRecords(),
  ...voucherRecords(),
  ...assetRecords(),
  ...fileRecords(),
  ...workRecords(),
  answeredCommands: new Records<AnsweredCommand>(),
});

/** What a command was answered, for the till that never heard it and sends it again. */
interface AnsweredCommand {
  readonly id: string;
  /** By root field. */
  readonly answers: Readonly<Record<string, unknown>>;
}

/** All that the cloud knows. */
export type CloudState = Readonly<ReturnType<typeof newState>>;

/** The same as plain records: what a demo business is written as, and what a snapshot holds. */
export type CloudSnapshot = {
  readonly [Kind in keyof CloudState]: readonly (CloudState[Kind] extends Records<infer Kept> ? Kept : never)[];
};

export function createState(snapshot: Partial<CloudSnapshot> = {}): CloudState {
  const state = newState();
  for (const [kind, kept] of Object.entries(snapshot)) {
    const records = state[kind as keyof CloudState] as unknown as Records<{ readonly id: string }>;
    for (const record of kept) {
      if (records.get(record.id)) throw new Error(`Two ${kind} are called ${record.id}`);
      records.put(record);
    }
  }
  return state;
}

export function snapshotOf(state: CloudState): CloudSnapshot {
  const kinds = Object.entries(state).map(([kind, records]) => [kind, [...records]]);
  return Object.fromEntries(kinds) as unknown as CloudSnapshot;
}

/** Does the work wholly or not at all: when it throws or didn't succeed, every record is what it was before. */
export function allOrNothing<Result>(
  state: CloudState,
  work: () => Result,
  succeeded: (result: Result) => boolean = () => true,
): Result {
  const all = Object.values(state);
  for (const records of all) records.begin();
  let keep = false;
  try {
    const result = work();
    keep = succeeded(result);
    return result;
  } finally {
    for (const records of all) records.end(keep);
  }
}
