import { log } from '../../platform/log';

export type Tables = ReadonlySet<string>;

/** What SQLite itself changes along with a table. */
export const CHANGED_ALONG: Readonly<Record<string, readonly string[]>> = {
  work_order: ['work_order_item'],
  print_ledger: ['print_ledger_status_count'],
};

const READ = /\b(?:FROM|JOIN)\s+(?:main\.)?(\w+)/gi;
const WRITTEN =
  /(?:^|;)\s*(?:INSERT(?: OR \w+)? INTO|REPLACE INTO|UPDATE(?: OR \w+)?|DELETE FROM)\s+(?:main\.)?(\w+)/gi;

/** Texts are constants, but for those that list as many placeholders as there are values. */
const MOST_TEXTS = 500;

function tablesOf(pattern: RegExp): (sql: string) => readonly string[] {
  const known = new Map<string, readonly string[]>();
  return (sql) => {
    let tables = known.get(sql);
    if (!tables) {
      if (known.size === MOST_TEXTS) known.clear();
      known.set(sql, (tables = Array.from(sql.matchAll(pattern), ([, table]) => table!)));
    }
    return tables;
  };
}

const readIn = tablesOf(READ);
const writtenIn = tablesOf(WRITTEN);

/**
 * Knows from the statements themselves which tables an answer stands on and which ones a commit has changed. Screens read
 * again by it, so nobody has to remember to tell them.
 */
export class TableWatch {
  private readonly listeners = new Set<(tables: Tables) => void>();
  private readonly changed = new Set<string>();
  private readonly versions = new Map<string, number>();
  private asked: Set<string> | null = null;

  /** Calls the listener after each commit with the tables that it has changed. Answers how to stop it. */
  readonly follow = (listener: (tables: Tables) => void): (() => void) => {
    const own = (tables: Tables) => listener(tables);
    this.listeners.add(own);
    return () => void this.listeners.delete(own);
  };

  /** The answer of `read`, and the tables that it stands on. */
  readonly reading = <Answer>(read: () => Answer): { answer: Answer; tables: Tables } => {
    const outer = this.asked;
    const tables = new Set<string>();
    this.asked = tables;
    try {
      return { answer: read(), tables };
    } finally {
      this.asked = outer;
      if (outer) this.noteRead(tables);
    }
  };

  /** Moves with each commit that changes one of them. */
  versionOf(tables: Tables): number {
    let version = 0;
    for (const table of tables) version += this.versions.get(table) ?? 0;
    return version;
  }

  /** For whoever answers out of memory what once was read from these tables. */
  noteRead(tables: Iterable<string>): void {
    if (this.asked) for (const table of tables) this.asked.add(table);
  }

  noteQuery(sql: string): void {
    if (this.asked) for (const table of readIn(sql)) this.asked.add(table);
  }

  noteWrite(sql: string): void {
    for (const table of writtenIn(sql)) {
      this.changed.add(table);
      for (const other of CHANGED_ALONG[table] ?? []) this.changed.add(other);
    }
  }

  undone(): void {
    this.changed.clear();
  }

  committed(): void {
    if (this.changed.size === 0) return;
    const tables = new Set(this.changed);
    this.changed.clear();
    for (const table of tables) this.versions.set(table, (this.versions.get(table) ?? 0) + 1);
    // A listener may add or remove others: this commit reaches those that were there.
    for (const listener of Array.from(this.listeners)) {
      try {
        listener(tables);
      } catch (error) {
        log.error('database: una pagina non si è riletta', error);
      }
    }
  }
}
