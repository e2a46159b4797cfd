import type { LocalDb } from '../../store/local-db';

/** Whether this till printed a handheld's gesture itself, or took the same sheet from the cloud. */
export type PrintedSource = 'local' | 'server';

/** The first mark of a command stands: whoever comes second has nothing left to print. */
export function markCommandPrinted(
  db: LocalDb,
  commandId: string,
  printedAt: string,
  source: PrintedSource = 'local',
): void {
  db.run(
    `INSERT INTO printed_command (command_id, printed_at, source) VALUES (?, ?, ?)
      ON CONFLICT (command_id) DO NOTHING`,
    [commandId, printedAt, source],
  );
}

export function wasCommandPrinted(db: LocalDb, commandId: string, source?: PrintedSource): boolean {
  const mark = db.all<{ source: string }>('SELECT source FROM printed_command WHERE command_id = ?', [commandId])[0];
  return mark !== undefined && (source === undefined || mark.source === source);
}
