import { readdirSync, readFileSync } from 'node:fs';
import { Kind, parse } from 'graphql';
import { expect, test } from 'vitest';
import {
  EMISSION_TYPES,
  PAYMENT_METHODS,
  PAYMENT_METHODS_ARE_COMPLETE,
  PAYMENT_MODES,
  PAYMENT_MODES_ARE_COMPLETE,
} from './payment-vocabulary';

const SCHEMA = 'dev/cloud/schema';

const definitions = readdirSync(SCHEMA)
  .filter((file) => file.endsWith('.graphql'))
  .flatMap((file) => parse(readFileSync(`${SCHEMA}/${file}`, 'utf8')).definitions);

function listsAll(enumName: string, members: readonly string[]): boolean {
  const found = definitions.find((node) => node.kind === Kind.ENUM_TYPE_DEFINITION && node.name.value === enumName);
  const values = found?.kind === Kind.ENUM_TYPE_DEFINITION ? (found.values ?? []) : [];
  const known = values.map(({ name }) => name.value);
  return known.sort().join() === members.join();
}

test('the till and the cloud know the same payment words', () => {
  expect(listsAll('PaymentMethod', PAYMENT_METHODS)).toBe(PAYMENT_METHODS_ARE_COMPLETE);
  expect(listsAll('PaymentMode', PAYMENT_MODES)).toBe(PAYMENT_MODES_ARE_COMPLETE);
  expect(listsAll('EmissionType', EMISSION_TYPES)).toBe(true);
});
