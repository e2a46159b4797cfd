import { EventEmitter, on } from 'node:events';
import type { CloudEvent } from './context';

const topicOf = (event: CloudEvent, locationId: string) => `${event} ${locationId}`;

/** What the cloud tells those who listen, a location at a time. */
export function createEvents() {
  const emitter = new EventEmitter().setMaxListeners(0);
  return {
    emit(event: CloudEvent, locationId: string, payload: object): void {
      emitter.emit(topicOf(event, locationId), { [event]: payload });
    },

    listeners: (event: CloudEvent, locationId: string): number => emitter.listenerCount(topicOf(event, locationId)),

    /** Listens from this very moment on, not only from the first time somebody waits. */
    listen(event: CloudEvent, locationId: string): AsyncIterableIterator<object> {
      const emitted = on(emitter, topicOf(event, locationId));
      return {
        [Symbol.asyncIterator]() {
          return this;
        },
        async next() {
          const { done, value } = await emitted.next();
          return done ? { done, value } : { done: false, value: value[0] };
        },
        async return() {
          await emitted.return!();
          return { done: true, value: undefined };
        },
      };
    },
  };
}
