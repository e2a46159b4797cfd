import type { Server } from 'node:http';
import { Aedes, type Client } from 'aedes';
import { createWebSocketStream, WebSocketServer } from 'ws';
import { CLOUD_PATHS } from '../addresses';
import type { Cloud } from '../cloud';
import { verifyBrokerToken, type BrokerTill } from './broker-token';
import { createBrokerFaults } from './broker-faults';
import { AUTHORIZER, clientIdOf } from './module';
import { createPrintJobDelivery } from './print-job-delivery';
import { mayHear, maySay } from './topic-rights';

const REDELIVERY_MS = 1000;
const NOT_AUTHORIZED = 5;
/** A change of these is told to every till. */
export const MENU = ['menus', 'categories', 'products', 'modifierGroups', 'departments', 'registerLayouts'] as const;

type Message = Record<string, unknown>;

/** The cloud's broker: the road on which it speaks to the tills without being asked. */
export async function serveBroker(server: Server, cloud: Cloud) {
  const { state, clock } = cloud;
  const tills = new Map<Client, BrokerTill>();
  /** Who hears a topic. Only one till may. */
  const listeners = new Map<string, Client>();
  const statuses = new Map<string, Message>();
  const answers = new Map<unknown, (answer: Message) => void>();
  const faults = createBrokerFaults((terminalId) => [...tills.keys()].find(({ id }) => id === clientIdOf(terminalId)));

  const broker = await Aedes.createBroker({
    authenticate(client, username, password, done) {
      const till = verifyBrokerToken(String(password), clock.now());
      const isMeant = username === `?x-amz-customauthorizer-name=${AUTHORIZER}`;
      if (!till || !isMeant || client.id !== clientIdOf(till.terminalId)) {
        return done(Object.assign(new Error('Who is that?'), { returnCode: NOT_AUTHORIZED }), false);
      }
      tills.set(client, till);
      done(null, true);
    },
    authorizeSubscribe(client, subscription, done) {
      const { topic } = subscription;
      done(null, mayHear(tills.get(client)!, topic) && !faults.isDenied(topic) ? subscription : null);
    },
    // An error here ends the connection.
    authorizePublish(client, { topic }, done) {
      done(client && (!maySay(tills.get(client)!, topic) || faults.isDenied(topic)) ? new Error('Denied') : null);
    },
  });

  /** Tells whoever listens at this moment. */
  function publish(topic: string, message: object): void {
    const packet = {
      cmd: 'publish',
      topic,
      payload: JSON.stringify(message),
      qos: 1,
      retain: false,
      dup: false,
    } as const;
    for (let copies = faults.copies(); copies > 0; copies -= 1) broker.publish({ ...packet }, () => {});
  }

  const jobs = createPrintJobDelivery(state, { isHeard: (topic) => listeners.has(topic), publish });

  broker.on('subscribe', (subscriptions, client) => {
    for (const { topic, qos } of subscriptions) {
      if (qos > 1 || topic.endsWith('/hub/presence')) continue;
      listeners.set(topic, client);
      jobs.listenerCame(topic);
    }
  });
  broker.on('unsubscribe', (topics) => topics.forEach((topic) => listeners.delete(topic)));
  broker.on('clientDisconnect', (client) => {
    tills.delete(client);
    for (const [topic, listener] of listeners) if (listener === client) listeners.delete(topic);
  });

  const hear: [RegExp, (message: Message, ...found: string[]) => void][] = [
    [/^locations\/([^/]+)\/hub\/status$/, (message, locationId) => statuses.set(locationId!, message)],
    [/\/(?:hub\/command-results|commands\/ack\/[^/]+)$/, (message) => answers.get(message.commandId)?.(message)],
    [
      /^(.+\/(?:order-tickets|payments))\/ack\/(.+)$/,
      (_message, topic, id) => {
        if (!faults.losesAck()) jobs.acknowledged(topic!, id!);
      },
    ],
  ];
  broker.on('publish', ({ topic, payload }, client) => {
    if (!client) return;
    for (const [pattern, take] of hear) {
      const found = pattern.exec(topic);
      if (found) take(JSON.parse(String(payload)) as Message, ...found.slice(1));
    }
  });

  function tellCatalogueChanged(): void {
    for (const topic of listeners.keys()) if (topic.endsWith('/catalog-changes')) publish(topic, {});
  }

  /** Sent again with the same id, a command is answered again and not done twice. */
  function command(topic: string, message: Message): Promise<Message> {
    const commandId = message.commandId ?? clock.newId();
    return new Promise((done) => {
      answers.set(commandId, (answer) => {
        answers.delete(commandId);
        done(answer);
      });
      publish(topic, { ...message, commandId });
    });
  }

  const sockets = new WebSocketServer({ noServer: true });
  server.on('upgrade', (request, socket, head) => {
    if (request.url !== CLOUD_PATHS.mqtt) return;
    sockets.handleUpgrade(request, socket, head, (line) => {
      const stream = createWebSocketStream(line);
      // A line that breaks is nothing new to the broker, which hears of it too.
      stream.on('error', () => line.terminate());
      broker.handle(stream, request);
    });
  });
  const stopWatching = [
    state.printJobs.watch(jobs.deliver),
    ...MENU.map((kind) => state[kind].watch(tellCatalogueChanged)),
  ];
  const redelivery = setInterval(jobs.nextRound, REDELIVERY_MS);

  return {
    publish,
    faults,
    /** What the location's hub last said of its printers. */
    hubStatus: (locationId: string): Message | null => statuses.get(locationId) ?? null,
    commandHub: (locationId: string, message: Message) => command(`locations/${locationId}/hub/commands`, message),
    commandTill: (locationId: string, terminalId: string, message: Message) =>
      command(`locations/${locationId}/terminals/${terminalId}/commands`, message),
    isConnected: (terminalId: string): boolean => [...tills.values()].some((till) => till.terminalId === terminalId),

    async stop(): Promise<void> {
      clearInterval(redelivery);
      stopWatching.forEach((stop) => stop());
      await new Promise<void>((done) => broker.close(done));
      for (const line of sockets.clients) line.terminate();
    },
  };
}
