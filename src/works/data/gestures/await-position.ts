import { parseJson, type JsonObject } from '../../../domain/json';
import { log } from '../../../platform/log';
import { tillNow } from '../../../store/till-time';
import { holdCommand, letCommandGo } from '../../../sync/outbox/held-commands';
import { reviseUnsent } from '../../../sync/outbox/queue/command-moves';
import { readCommand } from '../../../sync/outbox/queue/outbox-queries';
import type { GestureSetting } from './gesture';

/** How long a scan waits for the position. Without one it is worth just as much. */
const HELD_MS = 4000;

/** The scan is stored, and gets the position once the device knows it. */
export function awaitPosition(
  { db, onStored }: Pick<GestureSetting, 'db' | 'onStored'>,
  commandId: string,
  position: Promise<object>,
): void {
  holdCommand(commandId, tillNow(db) + HELD_MS);
  position
    .then((found) => {
      const command = readCommand(db, commandId);
      // Once sent, it may have arrived: the cloud reads a command only once.
      if (command?.state !== 'pending' || command.lastError !== null) return;
      const variables = parseJson(command.variables) as { input: JsonObject };
      reviseUnsent(db, commandId, { ...variables, input: { ...variables.input, ...found } });
    })
    .catch((error: unknown) => log.warn('beni: posizione non aggiunta alla lettura', error))
    .finally(() => {
      letCommandGo(commandId);
      onStored?.();
    });
}
