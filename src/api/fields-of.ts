declare const ANSWER: unique symbol;

/** A field as an operation asks for it: its name alone, or its own fields. Only the compiler knows what it answers. */
interface Asked<Answer> {
  readonly [ANSWER]: Answer;
}

/** The fields of a record. `$` holds the arguments of the field that answers it, as the operation writes them. */
export interface Fields {
  readonly [field: string]: Asked<unknown> | Fields | string;
}

type Selection = Asked<unknown> | Fields;

export type AnswerOf<Selected> =
  Selected extends Asked<infer Answer>
    ? Answer
    : { [Field in keyof Selected as Exclude<Field, '$'>]: AnswerOf<Selected[Field]> };

const asked = <Answer>(selected: object | true) => selected as unknown as Asked<Answer>;

/** A field without fields of its own. */
export const value = <Answer>(selected: { $: string } | true = true) => asked<Answer>(selected);

export const text = value<string>();
export const textOrNull = value<string | null>();
export const number = value<number>();
export const numberOrNull = value<number | null>();
export const flag = value<boolean>();
export const flagOrNull = value<boolean | null>();

export const orNull = <Selected extends Selection>(selected: Selected) => asked<AnswerOf<Selected> | null>(selected);
export const listOf = <Selected extends Selection>(selected: Selected) => asked<AnswerOf<Selected>[]>(selected);

type NamesOf<Answer> = [Answer] extends [readonly (infer Item)[]]
  ? NamesOf<NonNullable<Item>>
  : [Answer] extends [object]
    ? // A record with keys of its own making is one value on the wire.
      string extends keyof Answer
      ? true
      : { [Field in keyof Answer]-?: NamesOf<NonNullable<Answer[Field]>> } & { $?: string }
    : true;

/** Every field of a record that the domain describes: one that is missing here doesn't compile. */
export const wholeOf = <Answer>(names: NamesOf<Answer>) => asked<Answer>(names as object);

/** Fields as an operation writes them. */
export type FieldsText<Answer> = string & Partial<Asked<Answer>>;

export const fieldsOf = <Selected extends Selection>(selected: Selected): FieldsText<AnswerOf<Selected>> =>
  textOf(selected as unknown as AnySelection);

type AnySelection = { [field: string]: true | string | AnySelection };

function textOf({ $: _arguments, ...fields }: AnySelection): string {
  return Object.entries(fields)
    .map(([name, field]) => (typeof field === 'object' ? name + argumentsOf(field) + innerOf(field) : name))
    .join(' ');
}

const argumentsOf = ({ $ }: AnySelection) => (typeof $ === 'string' ? `(${$})` : '');

function innerOf(selection: AnySelection): string {
  const fields = textOf(selection);
  return fields && ` { ${fields} }`;
}
