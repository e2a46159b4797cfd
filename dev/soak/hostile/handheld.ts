import { shakeHands } from '../../../src/links/lan/handheld/handshake';
import { createLanChannel } from '../../../src/links/lan/wire/lan-channel';
import type { LanMessage } from '../../../src/links/lan/wire/lan-message';
import type { LanSocket } from '../../../src/links/lan/wire/lan-socket';
import type { Listener } from './listener';

const KEY = { id: 'house', secret: btoa('k'.repeat(32)) };
const SESSION = { locationId: 'porto', terminalId: 'cassa', menuId: 'menu', handheld: true } as const;

/** A handheld calls, and somebody answers who has heard a mother till speak to another one. */
export function handheld(): Listener {
  const other = createLanChannel({ role: 'handheld', sealKey: KEY, openKeys: [KEY] });
  const mother = createLanChannel({ role: 'mother', openKeys: [KEY] });
  const hello = { type: 'hello', protocol: 1, locationId: 'porto', motherTerminalId: 'cassa' } as const;
  mother.open(other.seal({ ...hello, nonce: other.nonce }));
  const said: LanMessage[] = [
    { type: 'welcome', protocol: 1, accepting: true, nonce: mother.nonce },
    { type: 'orders', snapshots: [], complete: true },
    { type: 'pong' },
  ];

  return {
    samples: said.map((message) => new TextEncoder().encode(`${mother.seal(message)}\n`)),
    async meet() {
      let hear = (_bytes: Uint8Array): void => {};
      let hangUp = (): void => {};
      let isBelieved = false;
      const believe = () => void (isBelieved = true);
      const connect = async (): Promise<LanSocket> => ({
        write() {},
        onData: (listener) => void (hear = listener),
        onClose: (listener) => void (hangUp = listener),
        close() {},
      });
      const place = { address: '10.0.0.9', port: 47823 };
      const met = shakeHands({ session: SESSION, keys: () => [KEY], connect, hear: believe, lost() {} }, place);
      await connect();
      return {
        hear: (bytes) => hear(bytes),
        async end() {
          hangUp();
          isBelieved ||= (await met) !== null;
        },
        isUnchanged: () => !isBelieved,
      };
    },
  };
}
