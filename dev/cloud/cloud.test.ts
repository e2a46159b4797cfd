import { beforeEach, describe, expect, it } from 'vitest';
import { graphql } from '../../src/api/graphql-executor';
import { UpdateCustomerDocument } from '../../src/api/operations/customers/customers';
import { PosJoinTablesDocument, PosSplitTableDocument } from '../../src/api/operations/orders/floor';
import { PosAccessDocument } from '../../src/api/operations/tills/identity';
import { askAs, signedBy } from './ask-as';
import { seededClock, systemClock } from './clock';
import { createCloud, type Cloud } from './cloud';
import { osteria } from './demo/osteria';
import { snapshotOf, type CloudSnapshot } from './state';

let cloud: Cloud;
beforeEach(() => void (cloud = createCloud(osteria())));

const tableNames = () => [...cloud.state.tables].map(({ name }) => name);

describe('a command', () => {
  const input = { locationId: 'porto', parentId: 'porto-tavolo-1', names: ['1A', '1B'] };

  it('is done once, and answered alike whoever brings it again', () => {
    const headers = { 'x-command-id': 'c1' };
    const first = askAs(cloud, 'luca')(PosSplitTableDocument, { input }, headers);
    const again = askAs(cloud, 'marta')(PosSplitTableDocument, { input }, { ...headers, 'x-on-behalf-of': 'luca' });
    expect(first.data).toEqual({ splitTable: { parent: { id: 'porto-tavolo-1' } } });
    expect(again).toEqual(first);
    expect(tableNames().filter((name) => name === '1A')).toHaveLength(1);
  });

  it('is judged anew after a refusal', () => {
    const ask = askAs(cloud, 'luca');
    const headers = { 'x-command-id': 'c1' };
    expect(ask(PosSplitTableDocument, { input: { ...input, names: ['1A'] } }, headers).refusal).toMatchObject({
      rule: 'split_requires_two_names',
    });
    expect(ask(PosSplitTableDocument, { input }, headers).refusal).toBeUndefined();
  });

  it('does not pass for another one under the same id', () => {
    const ask = askAs(cloud, 'luca');
    const headers = { 'x-command-id': 'c1' };
    ask(PosSplitTableDocument, { input }, headers);
    const join = { locationId: 'porto', childIds: ['porto-tavolo-2', 'porto-tavolo-3'], name: '2+3' };
    expect(ask(PosJoinTablesDocument, { input: join }, headers).refusal).toMatchObject({ code: 'COMMAND_ID_REUSED' });
    expect(tableNames()).not.toContain('2+3');
  });

  it('leaves nothing behind when a later part of it is refused', () => {
    const both = graphql(`
      mutation {
        splitTable(input: { locationId: "porto", parentId: "porto-tavolo-1", names: ["1A", "1B"] }) {
          parent {
            id
          }
        }
        joinTables(input: { locationId: "porto", childIds: ["porto-tavolo-2"], name: "2" }) {
          id
        }
      }
    `);
    const before = [...cloud.state.tables];
    expect(askAs(cloud, 'marta')(both).refusal).toMatchObject({ rule: 'join_requires_two_children' });
    expect([...cloud.state.tables]).toEqual(before);
    expect(cloud.state.tables.where('splitParentId', 'porto-tavolo-1')).toEqual([]);
  });
});

it.each([
  ['a field too many', { editedAt: '2026-03-01T18:30:00.000Z', mood: 'good' }],
  ['a field too few', {}],
  ['a time that is none', { editedAt: 'yesterday' }],
])('answers %s with an error and changes nothing', (_, fields) => {
  const before = cloud.state.customers.get('cliente-1');
  const input = { id: 'cliente-1', locationId: 'porto', nickname: 'x', ...fields };
  expect(askAs(cloud, 'marta')(UpdateCustomerDocument, { input }).refusal).toBeDefined();
  expect(cloud.state.customers.get('cliente-1')).toBe(before);
});

describe('what a caller may do', () => {
  it.each([
    { who: 'marta', at: 'boccadasse', refusal: undefined },
    { who: 'luca', at: 'porto', refusal: undefined },
    { who: 'luca', at: 'boccadasse', refusal: { rule: 'location_not_in_scope' } },
    { who: 'sara', at: 'porto', refusal: { code: 'PERMISSION_DENIED' } },
    { who: 'nobody', at: 'porto', refusal: { code: 'UNAUTHENTICATED' } },
  ])('$who splits a table at $at: $refusal', ({ who, at, refusal }) => {
    const input = { locationId: at, parentId: `${at}-tavolo-1`, names: ['1A', '1B'] };
    const answer = askAs(cloud, who)(PosSplitTableDocument, { input });
    if (refusal) expect(answer.refusal).toMatchObject(refusal);
    else expect(answer.refusal).toBeUndefined();
  });

  it.each(['departments { id }', 'locationProductDepartments { productId }', 'terminals { id }', 'poses { id }'])(
    'takes "device.read" for %s',
    (asked) => {
      const document = graphql(`{ ${asked.replace(' ', '(locationId: "porto") ')} }`);
      expect(askAs(cloud, 'luca')(document).refusal).toBeUndefined();
      expect(askAs(cloud, 'sara')(document).refusal).toMatchObject({ code: 'PERMISSION_DENIED' });
    },
  );

  it('depends on the location that the call names', () => {
    const ask = askAs(cloud, 'luca');
    const asked = (locationId: string) =>
      ask(PosAccessDocument, { businessId: 'levante' }, { 'x-location-id': locationId });
    expect(asked('porto').data?.myPermissions).toContain('order.write');
    expect(asked('boccadasse').refusal).toMatchObject({ rule: 'location_not_in_scope' });
  });

  it.each([
    { forwardedBy: 'marta', user: 'sara' },
    { forwardedBy: 'sara', user: 'marta' },
  ])('is never more than $forwardedBy may, who says that $user did it', ({ forwardedBy, user }) => {
    const input = { locationId: 'porto', parentId: 'porto-tavolo-1', names: ['1A', '1B'] };
    const forwarded = askAs(cloud, forwardedBy)(PosSplitTableDocument, { input }, { 'x-on-behalf-of': user });
    expect(forwarded.refusal).toMatchObject({ code: 'PERMISSION_DENIED' });
  });

  it('ends with the token', () => {
    const headers = signedBy('luca');
    const anHourOn = createCloud(osteria(), { ...systemClock, now: () => Date.now() + 3_601_000 });
    expect(cloud.execute({ headers, query: '{ me { id } }' }).errors).toBeUndefined();
    expect(anHourOn.execute({ headers, query: '{ me { id } }' }).errors).toHaveLength(1);
  });
});

it('goes the same way again from the same seed, and on from a copy', () => {
  const business = osteria();
  const input = { locationId: 'porto', parentId: 'porto-tavolo-1', names: ['1A', '1B'] };
  const run = (start: Partial<CloudSnapshot>) => {
    const simulated = createCloud(
      start,
      seededClock(7, () => Date.parse('2026-03-01T18:30:00.000Z')),
    );
    const { refusal } = askAs(simulated, 'luca')(PosSplitTableDocument, { input }, { 'x-command-id': 'c1' });
    expect(refusal).toBeUndefined();
    return snapshotOf(simulated.state);
  };
  const after = run(business);
  expect(run(business)).toEqual(after);
  expect(run(after)).toEqual(after);
});
