/** The cloud takes an absent member for one that is not known yet, and null for one to clear. */
export const knownValues = <Values extends object>(
  values: Values,
): { [Name in keyof Values]?: NonNullable<Values[Name]> } =>
  Object.fromEntries(Object.entries(values).filter(([, value]) => value !== null)) as never;
