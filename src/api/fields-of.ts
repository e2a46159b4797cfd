/** `$` holds the arguments of a field, as the operation writes them. */
type Asked<Value> = [Value] extends [readonly (infer Item)[]]
  ? Asked<NonNullable<Item>>
  : [Value] extends [object]
    ? // A record with keys of its own making is one value on the wire.
      string extends keyof Value
      ? true
      : Selection<Value>
    : true | { $: string };

/** Every field of a record that the cloud answers: one that is missing here doesn't compile. */
export type Selection<Answer> = { [Field in keyof Answer]-?: Asked<NonNullable<Answer[Field]>> } & { $?: string };

type AnySelection = { [field: string]: true | string | AnySelection };

/** The fields as an operation asks for them. */
export const fieldsOf = <Answer>(selection: Selection<Answer>): string => textOf(selection as AnySelection);

function textOf({ $: _arguments, ...fields }: AnySelection): string {
  return Object.entries(fields)
    .map(([name, asked]) => (typeof asked === 'object' ? name + argumentsOf(asked) + innerOf(asked) : name))
    .join(' ');
}

const argumentsOf = ({ $ }: AnySelection) => (typeof $ === 'string' ? `(${$})` : '');

function innerOf(selection: AnySelection): string {
  const fields = textOf(selection);
  return fields && ` { ${fields} }`;
}
