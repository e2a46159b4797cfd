import type { Client } from 'aedes';

/** What goes wrong between the broker and the tills, when a test asks for it. */
export function createBrokerFaults(clientOf: (terminalId: string) => Client | undefined) {
  let acksToLose = 0;
  let messagesToDouble = 0;
  const denied = new Set<string>();
  const takeOne = (count: number) => Math.max(0, count - 1);

  return {
    /** The next print job that a till says it has stays unacknowledged, and comes again. */
    loseNextAck: (): void => void (acksToLose += 1),
    /** The next message arrives twice. */
    doubleNextMessage: (): void => void (messagesToDouble += 1),
    deny: (topic: string): void => void denied.add(topic),
    allow: (topic: string): void => void denied.delete(topic),

    /** The till's connection ends. */
    cut: (terminalId: string): void => clientOf(terminalId)?.close(),

    /** The till's connection stays open, and nothing gets through any more. */
    freeze(terminalId: string): void {
      const line = clientOf(terminalId)?.req?.socket;
      line?.removeAllListeners('data').resume();
      if (line) line.write = () => true;
    },

    isDenied: (topic: string): boolean => denied.has(topic),
    losesAck(): boolean {
      const loses = acksToLose > 0;
      acksToLose = takeOne(acksToLose);
      return loses;
    },
    copies(): number {
      const copies = messagesToDouble > 0 ? 2 : 1;
      messagesToDouble = takeOne(messagesToDouble);
      return copies;
    },
  };
}
