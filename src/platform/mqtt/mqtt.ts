export interface MqttTarget {
  url: string;
  clientId: string;
  username: string;
  password: string;
}

/** Nothing is heard any more of a line that was ended. */
export interface MqttEvents {
  connected(): void;
  /** Comes once; the line is of no use then, whether it was ever connected or not. */
  closed(): void;
  failed(error: Error): void;
  received(topic: string, text: string): void;
}

export interface MqttLine {
  isConnected(): boolean;
  /** Fails with `SubscribeDeniedError` when the broker won't. */
  subscribe(topic: string): Promise<void>;
  unsubscribe(topic: string): void;
  /** Done when the broker has the message. */
  publish(topic: string, text: string, options: { retain: boolean }): Promise<void>;
  end(): void;
}

export type OpenMqtt = (target: MqttTarget, on: MqttEvents) => MqttLine;

export class SubscribeDeniedError extends Error {
  override readonly name = 'SubscribeDeniedError';
}

export const isSubscribeDenied = (error: unknown): boolean => error instanceof SubscribeDeniedError;
