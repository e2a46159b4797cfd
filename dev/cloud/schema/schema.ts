import { readdirSync, readFileSync } from 'node:fs';
import { buildSchema, GraphQLError, type GraphQLScalarType } from 'graphql';

const INSTANT = /^\d{4}-\d\d-\d\dT\d\d:\d\d:\d\d\.\d{3}Z$/;

// Both sides order instants as texts, which only this one writing allows.
function instant(value: unknown): string {
  const text = value instanceof Date ? value.toISOString() : value;
  if (typeof text === 'string' && INSTANT.test(text) && !Number.isNaN(Date.parse(text))) return text;
  throw new GraphQLError(`DateTime wants an instant like 2026-03-01T18:30:00.000Z, not ${JSON.stringify(value)}`);
}

/**
 * The cloud's schema, out of every SDL file of this folder.
 * It is executed with a root value that holds one function for each root field.
 */
export const cloudSchema = buildSchema(
  readdirSync(import.meta.dirname)
    .filter((name) => name.endsWith('.graphql'))
    .map((name) => readFileSync(`${import.meta.dirname}/${name}`, 'utf8'))
    .join('\n'),
);

const dateTime = cloudSchema.getType('DateTime') as GraphQLScalarType;
dateTime.coerceOutputValue = instant;
dateTime.coerceInputValue = instant;
