import type { MqttLine, OpenMqtt } from './mqtt';

/** The client is a large one, and loaded only for a till that connects: its first page doesn't wait for it. */
export const openMqtt: OpenMqtt = (target, on) => {
  let line: MqttLine | null = null;
  let isOver = false;
  const opening = import('./connect-mqtt').then(({ connectMqtt }) => {
    if (isOver) throw new Error('IoT: connection ended before it was established');
    return (line = connectMqtt(target, on));
  });
  opening.catch((error: Error) => {
    if (!isOver) on.failed(error);
    if (!isOver) on.closed();
  });
  return {
    isConnected: () => line?.isConnected() ?? false,
    subscribe: async (topic) => (await opening).subscribe(topic),
    unsubscribe: (topic) => line?.unsubscribe(topic),
    publish: async (topic, text, options) => (await opening).publish(topic, text, options),
    end() {
      isOver = true;
      line?.end();
    },
  };
};
