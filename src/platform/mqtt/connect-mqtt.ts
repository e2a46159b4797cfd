import { connect, type ErrorWithSubackPacket } from 'mqtt';
import { SubscribeDeniedError, type OpenMqtt } from './mqtt';

/** A broker that takes a message and loses its receipt must not hold up whoever waits for it. */
const RECEIPT_LIMIT_MS = 10_000;
const REFUSED = 0x80;

/** The same client on every platform. It connects once: when to try again is known to whoever holds the line. */
export const connectMqtt: OpenMqtt = ({ url, ...identity }, on) => {
  const client = connect(url, {
    ...identity,
    protocolVersion: 4,
    clean: true,
    reconnectPeriod: 0,
    resubscribe: false,
    keepalive: 30,
  });
  let isOver = false;
  const end = () => {
    isOver = true;
    client.end(true);
  };
  const unlessOver =
    <Args extends unknown[]>(tell: (...args: Args) => void) =>
    (...args: Args) => {
      if (!isOver) tell(...args);
    };

  client.on('connect', unlessOver(on.connected));
  client.on(
    'error',
    // A browser gives no reason, Node sometimes an empty one.
    unlessOver((error) => on.failed(error.message ? error : new Error('IoT error'))),
  );
  client.on(
    'message',
    unlessOver((topic, payload) => on.received(topic, payload.toString())),
  );
  client.on(
    'close',
    unlessOver(() => {
      // Only this answers those who still wait for a receipt.
      end();
      on.closed();
    }),
  );

  return {
    isConnected: () => client.connected,
    subscribe: (topic) =>
      withinLimit(client.subscribeAsync(topic, { qos: 1 })).then(
        () => {},
        (error: ErrorWithSubackPacket) => {
          throw error.packet?.granted.includes(REFUSED) ? new SubscribeDeniedError(error.message) : error;
        },
      ),
    unsubscribe: (topic) => void client.unsubscribe(topic, () => {}),
    publish: async (topic, text, { retain }) =>
      void (await withinLimit(client.publishAsync(topic, text, { qos: 1, retain }))),
    end,
  };
};

function withinLimit<Receipt>(receipt: Promise<Receipt>): Promise<Receipt> {
  let limit: ReturnType<typeof setTimeout>;
  const late = new Promise<never>((_, fail) => {
    limit = setTimeout(() => fail(new Error('IoT: nessuna conferma dal broker')), RECEIPT_LIMIT_MS);
  });
  return Promise.race([receipt, late]).finally(() => clearTimeout(limit));
}
