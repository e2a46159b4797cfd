import { startMotherServer } from '../../../src/links/lan/mother/mother-server';
import { createLanChannel } from '../../../src/links/lan/wire/lan-channel';
import type { LanMessage } from '../../../src/links/lan/wire/lan-message';
import type { LanSocket } from '../../../src/links/lan/wire/lan-socket';
import { newTillDb } from '../../../src/store/orders/order-fixtures';
import { doCreateOrder } from '../../../src/sync/gestures/order/order-life';
import type { Listener } from './listener';

const KEY = { id: 'house', secret: btoa('k'.repeat(32)) };
const SESSION = { locationId: 'porto', terminalId: 'cassa', menuId: 'menu' };

/** Somebody on the network hears a handheld order a cake, and then goes on in its place. */
export async function motherTill(): Promise<Listener> {
  const db = newTillDb();
  const orderId = doCreateOrder(db, { locationId: 'porto', tableId: null, channel: 'dine_in', people: 2 });
  let call: (socket: LanSocket) => void;
  const close = startMotherServer({
    db,
    session: () => SESSION,
    onSessionChange: () => () => {},
    keys: () => [KEY],
    listen(_port, on) {
      call = on.connection;
      return { close: async () => {} };
    },
    discovery: {
      publishMother: async () => {},
      unpublishMother: async () => {},
      resolveMother: async () => null,
      localIpv4: async () => null,
    },
    onOrdersTouched: () => () => {},
    kickSync() {},
    fetchLanKeys: async () => [KEY],
    reportAddress: async () => {},
    standstill: () => null,
  });

  function connect(answered: (text: string) => void) {
    let hear = (_bytes: Uint8Array): void => {};
    let hangUp = (): void => {};
    call({ write: answered, onData: (on) => void (hear = on), onClose: (on) => void (hangUp = on), close() {} });
    return { hear: (bytes: Uint8Array) => hear(bytes), hangUp: () => hangUp() };
  }

  const channel = createLanChannel({ role: 'handheld', sealKey: KEY, openKeys: [KEY] });
  const samples: Uint8Array[] = [];
  const line = connect((text) => void channel.open(text.trimEnd()));
  const say = (message: LanMessage) => {
    const said = new TextEncoder().encode(`${channel.seal(message)}\n`);
    samples.push(said);
    line.hear(said);
  };
  const { nonce } = channel;
  say({ type: 'hello', protocol: 1, locationId: 'porto', motherTerminalId: 'cassa', nonce });
  say({ type: 'ping' });
  const variables = { id: 'cake', name: 'Torta', unitPriceCents: 900, vatRate: 1000, quantity: 1 };
  const cmd = { id: 'c', kind: 'addFreeOrderItem', orderId, variables, occurredAt: '', actorUserId: 'luca' };
  say({ type: 'command', cmd });
  line.hangUp();
  // The keys are read once at the start.
  await new Promise((resume) => setTimeout(resume));

  const written = () => db.all<{ rows: number }>('SELECT total_changes() AS rows')[0]!.rows;
  const before = written();
  return {
    samples,
    close,
    meet() {
      const { hear, hangUp } = connect(() => {});
      return { hear, end: hangUp, isUnchanged: () => written() === before };
    },
  };
}
