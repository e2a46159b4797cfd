/** The app asks a few hundred texts over and over; more than that are one-off lists of ids. */
const CAPACITY = 256;

/** The prepared statements of one connection, the least recently used let go first. */
export class StatementCache<Statement> {
  private readonly statements = new Map<string, Statement>();
  private readonly prepare: (sql: string) => Statement;
  private readonly release: (statement: Statement) => void;

  constructor(prepare: (sql: string) => Statement, release: (statement: Statement) => void) {
    this.prepare = prepare;
    this.release = release;
  }

  get(sql: string): Statement {
    let statement = this.statements.get(sql);
    if (statement === undefined) {
      statement = this.prepare(sql);
      if (this.statements.size >= CAPACITY) this.releaseOldest();
    } else {
      this.statements.delete(sql);
    }
    this.statements.set(sql, statement);
    return statement;
  }

  clear(): void {
    for (const statement of this.statements.values()) this.release(statement);
    this.statements.clear();
  }

  private releaseOldest(): void {
    for (const [sql, statement] of this.statements) {
      this.statements.delete(sql);
      this.release(statement);
      return;
    }
  }
}
