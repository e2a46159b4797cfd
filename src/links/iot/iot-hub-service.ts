import { nestsTooDeep, parseJson } from '../../domain/json';
import type { IotAccess } from '../../api/operations/tills/iot';
import type { MqttLine, OpenMqtt } from '../../platform/mqtt/mqtt';
import { log } from '../../platform/log';
import { brokerTarget } from './broker-access';

/** Hears what a message holds, or its text when that isn't JSON. */
export type TopicHandler = (message: unknown) => void;

export interface IotSubscription {
  unsubscribe(): void;
}

export interface IotLinkCallbacks {
  /** The established connection is lost. */
  onClose(): void;
  /** Something went wrong that the connection survived. */
  onError(error: Error): void;
}

export type IotHubService = ReturnType<typeof createIotHubService>;

/** A till's one line to the broker. Whoever listens subscribes again after every connect. */
export function createIotHubService(openMqtt: OpenMqtt) {
  let line: MqttLine | null = null;
  let connected = false;
  const handlers = new Map<string, Set<TopicHandler>>();

  function disconnect(): void {
    handlers.clear();
    connected = false;
    line?.end();
    line = null;
  }

  function connectedLine(): MqttLine {
    if (!line || !connected) throw new Error('IoT: not connected');
    return line;
  }

  function hear(topic: string, text: string): void {
    if (nestsTooDeep(text)) return log.warn('iot: messaggio illeggibile, scartato', topic);
    const value = parseJson(text);
    for (const handler of handlers.get(topic) ?? []) {
      try {
        handler(value === undefined ? text : value);
      } catch (error) {
        log.error('iot: messaggio non gestito', topic, error);
      }
    }
  }

  function remove(topic: string, handler: TopicHandler): void {
    const others = handlers.get(topic);
    if (!others?.delete(handler) || others.size > 0) return;
    handlers.delete(topic);
    line?.unsubscribe(topic);
  }

  return {
    isConnected: () => connected,
    isAlive: () => connected && line?.isConnected() === true,

    /** Has no limit of its own, and never ends when another connect or a disconnect overtakes it. */
    connect(access: IotAccess, { onClose, onError }: IotLinkCallbacks): Promise<void> {
      disconnect();
      return new Promise((done, fail) => {
        line = openMqtt(brokerTarget(access), {
          connected() {
            connected = true;
            done();
          },
          failed(error) {
            if (connected) return onError(error);
            disconnect();
            fail(error);
          },
          closed() {
            const wasConnected = connected;
            connected = false;
            if (wasConnected) onClose();
            else fail(new Error('IoT: connection lost before it was established'));
          },
          received: hear,
        });
      });
    },

    disconnect,

    async subscribe(topic: string, handler: TopicHandler): Promise<IotSubscription> {
      const openLine = connectedLine();
      const others = handlers.get(topic) ?? new Set();
      handlers.set(topic, others.add(handler));
      try {
        await openLine.subscribe(topic);
      } catch (error) {
        others.delete(handler);
        throw error;
      }
      return {
        unsubscribe() {
          // Another connection's subscriptions are none of its business.
          if (line === openLine) remove(topic, handler);
        },
      };
    },

    async publish(topic: string, message: unknown, { retain = false } = {}): Promise<void> {
      // Ids come from messages: with one of these the broker would break the line, again and again.
      if (/[+#\0]/.test(topic)) throw new Error(`IoT: non si pubblica su «${topic}»`);
      await connectedLine().publish(topic, JSON.stringify(message), { retain });
    },
  };
}
