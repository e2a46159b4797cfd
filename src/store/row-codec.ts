import type { LocalDb, SqlRow, SqlValue } from './local-db';

/** Reads one cell. A cell that breaks its column stops the whole read: a till never works on half a record. */
export type CellReader<Value> = (cell: SqlValue, column: string) => Value;

type CellReaders<Stored> = { readonly [Field in keyof Stored]-?: CellReader<Stored[Field]> };

export interface RowCodec<Stored> {
  /** `SELECT` with every column of the record, up to the `WHERE`. */
  readonly select: string;
  decode(row: SqlRow): Stored;
  /** Writes the record over the row of the same id; what the record leaves out becomes NULL. */
  upsert(db: LocalDb, record: Partial<Stored>): void;
}

/** Every codec that was made, for the test that holds them against the tables. */
export const codecs: { table: string; cells: readonly { column: string; read: CellReader<unknown> }[] }[] = [];

/** Each field of a record stands in the column of its name (`paidCents` in `paid_cents`), read in the order given here. */
export function rowCodec<Stored extends { id: string }>(table: string, readers: CellReaders<Stored>): RowCodec<Stored> {
  const fields = Object.keys(readers) as (keyof Stored & string)[];
  const cells = fields.map((field) => ({ field, column: columnOf(field), read: readers[field] }));
  const columns = cells.map(({ column }) => column);
  const overwrites = columns.filter((column) => column !== 'id').map((column) => `${column} = excluded.${column}`);
  const upsert = `INSERT INTO ${table} (${columns.join(', ')}) VALUES (${columns.map(() => '?').join(', ')})
    ON CONFLICT (id) DO UPDATE SET ${overwrites.join(', ')}`;

  codecs.push({ table, cells });
  return {
    select: `SELECT ${columns.join(', ')} FROM ${table}`,
    decode(row) {
      const record: Partial<Stored> = {};
      for (const { field, column, read } of cells) record[field] = read(row[column]!, column);
      return record as Stored;
    },
    upsert(db, record) {
      db.run(
        upsert,
        fields.map((field) => toCell(record[field])),
      );
    },
  };
}

const columnOf = (field: string) => field.replace(/[A-Z]/g, (capital) => `_${capital.toLowerCase()}`);

function toCell(value: unknown): SqlValue {
  return Array.isArray(value) ? JSON.stringify(value) : ((value ?? null) as SqlValue);
}

const brokenCell = (column: string, problem: string, cell: SqlValue) =>
  new TypeError(`Column "${column}" ${problem}: ${String(cell)}`);

/** Also for a column that holds one of the cloud's enums: the cloud may know a member that this till doesn't. */
export function text<Value extends string>(cell: SqlValue, column: string): Value {
  if (typeof cell !== 'string') throw brokenCell(column, 'is not text', cell);
  return cell as Value;
}

export const textOrNull = (cell: SqlValue, column: string) => (cell === null ? null : text<string>(cell, column));

export function safeInteger(cell: SqlValue, column: string): number {
  if (!Number.isSafeInteger(cell)) throw brokenCell(column, 'is not a safe integer', cell);
  return cell as number;
}

export const safeIntegerOrNull = (cell: SqlValue, column: string) => (cell === null ? null : safeInteger(cell, column));

export const memberOf =
  <Member extends string>(members: readonly Member[]): CellReader<Member> =>
  (cell, column) => {
    const member = text<Member>(cell, column);
    if (!members.includes(member)) throw brokenCell(column, 'holds an unknown member', cell);
    return member;
  };

/** A list kept as a JSON array; older rows have none. */
export function textList(cell: SqlValue, column: string): readonly string[] {
  if (cell === null) return [];
  const list: unknown = JSON.parse(text(cell, column));
  if (Array.isArray(list) && list.every((entry) => typeof entry === 'string')) return list;
  throw brokenCell(column, 'is not a JSON array of strings', cell);
}
