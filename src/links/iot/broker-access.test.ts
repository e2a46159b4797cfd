/*
 * Checks how a till reads its roles from the broker's token, where it agrees to send that token,
 * and whom it takes for the hub when a presence message arrives.
 */
import { expect, it } from 'vitest';
import { brokerTarget, readIotRoles } from './broker-access';
import { hubIdentityOf } from './hub-identity';

/**
 * No header in front: in these tokens the claims are the first part, and a signature may follow.
 */
const claims = (value: unknown) => Buffer.from(JSON.stringify(value)).toString('base64url');

// Roles the till doesn't know are dropped. Text that can't be decoded, claims that aren't an
// object and an empty token all give no roles instead of an error.
it.each([
  [claims({ roles: ['hub', 'cook'] }), ['hub']],
  [`${claims({ roles: ['terminal', 'hub'], city: 'Càssano' })}.signature`, ['terminal', 'hub']],
  [`*${claims({ roles: ['hub'] })}`, []],
  [claims(null), []],
  ['', []],
])('reads from the token %s what the till may be', (token, roles) => {
  expect(readIotRoles(token)).toEqual(roles);
});

it('sends the token only where nobody listens in', () => {
  const at = (endpoint: string) =>
    brokerTarget({ endpoint, authorizerName: 'a b', clientId: 't-1', token: 'secret', expiresAt: '' });
  expect(at('broker.example')).toEqual({
    url: 'wss://broker.example/mqtt',
    clientId: 't-1',
    username: '?x-amz-customauthorizer-name=a%20b',
    password: 'secret',
  });
  // Unencrypted is fine for names ending in localhost, which stay on this machine. A local network
  // address is refused, and so is a host that merely begins with localhost.
  expect(at('ws://cassa-2.localhost:8080/cloud/mqtt').url).toBe('ws://cassa-2.localhost:8080/cloud/mqtt');
  expect(() => at('ws://192.168.1.4/mqtt')).toThrow('cifrata');
  expect(() => at('ws://localhost.example/mqtt')).toThrow('cifrata');
});

const own = { userId: 'luca', deviceToken: 'here' };
const other = { known: 'other', terminalId: 'c1', connected: true, at: 5 };
const nobody = { known: 'unknown', reason: 'no_presence' };

// A message with the till's own device token isn't another hub, even under another user. Without a
// token the user decides. One that can't be read still counts as somebody else, with nothing known
// about them.
it.each([
  [{ connected: true, clientId: 't-c1', timestamp: 5, deviceToken: 'there', userId: 'luca' }, other],
  [{ connected: true, clientId: 't-c1', deviceToken: 'here', userId: 'marta' }, nobody],
  [{ connected: false, clientId: null, userId: 'luca' }, nobody],
  [
    { connected: false, clientId: 't-', userId: 'marta' },
    { ...other, terminalId: null, connected: false, at: null },
  ],
  ['???', { ...other, terminalId: null, connected: false, at: null }],
])('knows from %j who the hub is', (message, identity) => {
  expect(hubIdentityOf({ kind: 'presence', message }, own)).toEqual(identity);
});
