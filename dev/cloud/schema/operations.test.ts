import { readdirSync } from 'node:fs';
import {
  execute,
  parse,
  print,
  validate,
  type DocumentNode,
  type GraphQLEnumType,
  type OperationDefinitionNode,
} from 'graphql';
import { describe, expect, test } from 'vitest';
import * as tillEnums from '../../../src/api/schema-enums';
import { cloudSchema } from './schema';

const folder = `${import.meta.dirname}/../../../src/api/operations`;
const modules = await Promise.all(
  readdirSync(folder, { recursive: true, encoding: 'utf8' })
    .filter((name) => name.endsWith('.ts'))
    .map((name): Promise<object> => import(`${folder}/${name}`)),
);
const documents = modules
  .flatMap((module) => Object.entries(module) as [string, DocumentNode][])
  .filter(([name]) => name.endsWith('Document'));

describe('every operation that the till sends', () => {
  test.each(documents)('%s', (exportName, document) => {
    const operation = document.definitions[0] as OperationDefinitionNode;
    expect(`${operation.name?.value}Document`).toBe(exportName);
    expect(validate(cloudSchema, parse(print(document)))).toEqual([]);
  });
});

test('the till and the cloud write the values of an enum alike', () => {
  const shared = Object.entries(tillEnums).filter(([name]) => cloudSchema.getType(name));
  const ofCloud = (name: string) =>
    (cloudSchema.getType(name) as GraphQLEnumType).getValues().map((value) => value.name);
  expect(shared.map(([name, members]) => [name, ...Object.values(members).toSorted()])).toEqual(
    shared.map(([name]) => [name, ...ofCloud(name).toSorted()]),
  );
});

test('an instant without milliseconds, or in another zone, is refused on the way in and on the way out', () => {
  const asked = (updatedAfter: string, serverTime: unknown) =>
    execute({
      schema: cloudSchema,
      document: parse(`query Page($updatedAfter: DateTime) {
        ordersByLocation(locationId: "roma", first: 1, updatedAfter: $updatedAfter) { serverTime }
      }`),
      variableValues: { updatedAfter },
      rootValue: { ordersByLocation: { serverTime } },
    });
  const good = '2026-03-01T18:30:00.000Z';
  expect(asked(good, new Date(good))).toEqual({ data: { ordersByLocation: { serverTime: good } } });
  expect(asked('2026-03-01T18:30:00Z', good)).toHaveProperty('errors');
  expect(asked('2026-03-01T19:30:00.000+01:00', good)).toHaveProperty('errors');
  expect(asked(good, '2026-03-01T18:30:00Z')).toHaveProperty('errors');
});
