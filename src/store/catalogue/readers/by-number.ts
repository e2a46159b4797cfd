/** For lists that come by id: sorting keeps that order among equals. */
export const byNumber =
  <Field extends string>(field: Field) =>
  <Item extends Record<Field, number>>(items: readonly Item[]): readonly Item[] =>
    [...items].sort((a, b) => a[field] - b[field]);
