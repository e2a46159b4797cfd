import { terminalCommandAckTopic } from '../../../domain/commands/terminal-command-topics';
import { messageOf } from '../../../domain/message-of';
import { log } from '../../../platform/log';
import { runTerminalCommand } from '../../iot/commands/run-terminal-command';
import { parseTerminalCommand, type TerminalCommandAck } from '../../iot/commands/terminal-command';
import { hubTopics } from '../../iot/topics';
import { buildCommandResultPayload, refused, type HubCommandOutcome } from '../commands/command-outcome';
import { handleHubCommand } from '../commands/handle-hub-command';
import { parseHubCommand } from '../commands/hub-command';
import type { HubDeps } from '../hub-deps';
import { createCommandMemory } from './command-memory';

const HUB_COMMANDS_REMEMBERED = 100;
const TERMINAL_COMMANDS_REMEMBERED = 50;

/** What an unreadable command is called. */
const UNKNOWN = 'sconosciuto';

/** Notes what became of a command, before anybody hears of it. */
export type NoteCommand = (hub: HubDeps, type: string, ok: boolean) => void;

/** Runs the commands of the cloud and publishes what came of them. Fails when the answer doesn't get out. */
export function createCommandAnswers(note: NoteCommand) {
  const hubCommands = createCommandMemory<HubCommandOutcome>(HUB_COMMANDS_REMEMBERED);
  const terminalCommands = createCommandMemory<TerminalCommandAck>(TERMINAL_COMMANDS_REMEMBERED);

  return {
    async toHubCommand(hub: HubDeps, message: unknown): Promise<void> {
      const answer = (commandId: string, type: string, outcome: HubCommandOutcome) =>
        hub.publish(hubTopics(hub.locationId).commandResults, buildCommandResultPayload(commandId, type, outcome));

      const parsed = parseHubCommand(message);
      if (!parsed.ok) {
        const { commandId, error } = parsed;
        if (commandId === null) return log.warn('hub: comando senza commandId, scartato');
        note(hub, UNKNOWN, false);
        return answer(commandId, 'unknown', refused(error));
      }
      const { commandId, command } = parsed.message;
      const { outcome, isRepeated } = hubCommands(commandId, () =>
        handleHubCommand(command, hub).catch((error: unknown) => refused(messageOf(error))),
      );
      if (isRepeated) log.info('hub: comando già ricevuto, si rimanda lo stesso esito', commandId);
      const result = await outcome;
      note(hub, command.type, result.ok);
      return answer(commandId, command.type, result);
    },

    async toTerminalCommand(hub: HubDeps, message: unknown): Promise<void> {
      const parsed = parseTerminalCommand(message);
      const commandId = parsed.ok ? parsed.command.commandId : parsed.commandId;
      if (commandId === null) return log.warn('cassa: comando senza commandId, scartato');
      const { outcome, isRepeated } = terminalCommands(commandId, async () => {
        if (!parsed.ok) return { commandId, ok: false, error: parsed.error };
        return runTerminalCommand(hub, parsed.command).catch((error: unknown) => ({
          commandId,
          ok: false,
          error: messageOf(error),
        }));
      });
      if (isRepeated) log.info('cassa: comando già ricevuto, si rimanda lo stesso esito', commandId);
      const result = await outcome;
      note(hub, parsed.ok ? parsed.command.kind : UNKNOWN, result.ok);
      return hub.publish(terminalCommandAckTopic(hub.locationId, hub.terminalId, commandId), result);
    },
  };
}
