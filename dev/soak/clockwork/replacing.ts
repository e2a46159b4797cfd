/** Does the work with other members in a record that everybody uses, and puts the old ones back. */
export async function replacing<Result>(record: object, members: object, work: () => Promise<Result>): Promise<Result> {
  const before = Object.fromEntries(Object.keys(members).map((name) => [name, Reflect.get(record, name)]));
  Object.assign(record, members);
  try {
    return await work();
  } finally {
    Object.assign(record, before);
  }
}
