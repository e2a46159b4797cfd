import { beforeEach, expect, it } from 'vitest';
import { graphql } from '../../../src/api/graphql-executor';
import { askAs } from '../ask-as';
import { systemClock } from '../clock';
import { createCloud, type Cloud } from '../cloud';
import { osteria } from '../demo/osteria';

const ClaimDocument = graphql<{ claimTerminal: { deviceLabel: string } }, { input: object }>(`
  mutation PosClaimTerminal($input: ClaimTerminalInput!) {
    claimTerminal(input: $input) {
      id
      deviceLabel
      deviceClaimedAt
    }
  }
`);
const TransferDocument = graphql<object, { input: object }>(`
  mutation PosTransferLocationHub($input: TransferLocationHubInput!) {
    transferLocationHub(input: $input)
  }
`);

const HUB = 'porto-cassa-1';
const OTHER = 'porto-cassa-2';
const HOUR = 3_600_000;

let now: number;
let cloud: Cloud;
beforeEach(() => {
  now = Date.parse('2026-03-01T18:30:00.000Z');
  cloud = createCloud(osteria(), { ...systemClock, now: () => now });
});

const claim = (deviceId: string, terminalId: string, { takeOver = false, as = 'luca' } = {}) => {
  const input = { locationId: 'porto', terminalId, deviceId, deviceLabel: `Tablet ${deviceId}`, takeOver };
  return askAs(cloud, as)(ClaimDocument, { input }).refusal;
};
const holderOf = (id: string) => cloud.state.terminals.get(id)!.claim?.deviceId;

it('keeps a till for the device that uses it, until that has been silent for a day', () => {
  expect(claim('a', OTHER)).toBeUndefined();
  now += 20 * HOUR;
  askAs(cloud, 'luca')(graphql('{ me { id } }'), undefined, { 'x-terminal-id': OTHER });
  now += 20 * HOUR;
  expect(claim('b', OTHER)).toMatchObject({
    rule: 'terminal_in_use',
    deviceLabel: 'Tablet a',
    deviceClaimedAt: '2026-03-01T18:30:00.000Z',
    lastUsedAt: '2026-03-02T14:30:00.000Z',
    fiscalHub: false,
  });
  now += 5 * HOUR;
  expect(claim('b', OTHER)).toBeUndefined();
  expect(holderOf(OTHER)).toBe('b');
});

it('lets only who may move the hub take it from a device at work', () => {
  claim('a', HUB);
  expect(claim('b', HUB, { takeOver: true })).toMatchObject({ code: 'PERMISSION_DENIED' });
  expect(claim('b', HUB, { takeOver: true, as: 'marta' })).toBeUndefined();
  claim('b', OTHER);
  expect([holderOf(HUB), holderOf(OTHER)]).toEqual([undefined, 'b']);
});

it('moves the hub once', () => {
  const input = { locationId: 'porto', fromTerminalId: HUB, toTerminalId: OTHER, roles: ['fiscal', 'orderTicket'] };
  const move = () => askAs(cloud, 'marta')(TransferDocument, { input }).refusal;
  expect(move()).toBeUndefined();
  expect(move()).toMatchObject({ rule: 'hub_already_moved' });
  expect(cloud.state.locationHubs.get('porto')).toMatchObject({
    fiscalHubTerminalId: OTHER,
    orderTicketHubTerminalId: OTHER,
  });
});
