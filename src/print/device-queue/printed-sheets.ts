import { parseJsonList } from '../../domain/json';
import type { LocalDb } from '../../store/local-db';
import { settingKeyFor } from '../../store/settings/setting-keys';
import { clearSetting, readSetting, writeSetting } from '../../store/settings/settings';
import type { DeviceJob } from './device-job';

// A job of several sheets may be cut short with some of them on paper. What is noted here doesn't print again, when the
// till comes back or somebody asks for the rest: one printer without paper mustn't make the others repeat their dishes.

const keyOf = (ledgerId: string) => settingKeyFor('printedSheets', ledgerId);

export const printedSheets = (db: LocalDb, ledgerId: string): readonly unknown[] =>
  parseJsonList(readSetting(db, keyOf(ledgerId)));

export const notePrintedSheet = (db: LocalDb, ledgerId: string, sheet: string): void =>
  writeSetting(db, keyOf(ledgerId), JSON.stringify([...printedSheets(db, ledgerId), sheet]));

export const forgetPrintedSheets = (db: LocalDb, ledgerId: string): void => clearSetting(db, keyOf(ledgerId));

/** Names that the sheets of a job have after a restart too. Copies of one sheet are told apart by number. */
export function nameSheets(jobs: readonly DeviceJob[]): Map<DeviceJob, string> {
  const copies = new Map<string, number>();
  const nameOf = ({ printer, label }: DeviceJob) => {
    const sheet = `${printer.id} ${label}`;
    const copy = (copies.get(sheet) ?? 0) + 1;
    copies.set(sheet, copy);
    return `${sheet} ${copy}`;
  };
  return new Map(jobs.map((job) => [job, nameOf(job)]));
}
