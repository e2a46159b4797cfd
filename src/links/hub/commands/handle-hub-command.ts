import { log } from '../../../platform/log';
import type { HubDeps } from '../hub-deps';
import { readHubRealtime, writeHubRealtime } from '../status/hub-realtime';
import { buildHubStatus, publishHubStatus } from '../status/hub-status';
import { CLOSURE_COMMANDS } from './closure-commands';
import { done, refused, type HubCommandOutcome } from './command-outcome';
import type { HubCommand, HubCommands } from './hub-command';
import { PRINTER_COMMANDS } from './printer-commands';
import { requeueJobs } from './requeue-jobs';

type Outcome = HubCommandOutcome | Promise<HubCommandOutcome>;
type Handlers = { [Type in keyof HubCommands]: (hub: HubDeps, command: HubCommands[Type]) => Outcome };

/** Whoever watches the hub sees at once what has changed. Only the hub itself speaks for the location. */
function announce(hub: HubDeps): void {
  if (!hub.isHub || !readHubRealtime(hub.db)) return;
  publishHubStatus(hub).catch((error: unknown) => log.warn('hub: stato non annunciato dopo il comando', error));
}

const announced =
  <Command>(run: (hub: HubDeps, command: Command) => Outcome) =>
  async (hub: HubDeps, command: Command): Promise<HubCommandOutcome> => {
    const outcome = await run(hub, command);
    announce(hub);
    return outcome;
  };

const HANDLERS: Handlers = {
  ...PRINTER_COMMANDS,
  ...CLOSURE_COMMANDS,

  get_status: (hub) => done(buildHubStatus(hub)),

  pause_queue: announced(({ queue }) => {
    queue.pause();
    return done({ paused: true });
  }),
  resume_queue: announced(({ queue }) => {
    queue.resume();
    return done({ paused: false });
  }),

  verify_emissions({ ledger }) {
    const { needsCheck, failed, queued, completed } = ledger.counts();
    const detail = { needsCheck, failed, queued, completed };
    const problems = [
      needsCheck > 0 && `${needsCheck} da verificare sulla stampante`,
      failed > 0 && `${failed} falliti`,
    ].filter(Boolean);
    return problems.length > 0 ? refused(problems.join(' · '), detail) : done(detail);
  },

  delete_completed: announced(({ ledger }, { ids }) => done({ deleted: ledger.deleteCompleted(ids) })),
  fetch_receipts: announced((hub) => requeueJobs(hub, 'in coda', hub.ledger.queued())),
  emit_all_failed: announced((hub) => requeueJobs(hub, 'falliti', hub.ledger.failed())),

  set_realtime(hub, { realtimeEnabled }) {
    writeHubRealtime(hub.db, realtimeEnabled);
    announce(hub);
    return done({ realtimeEnabled });
  },
};

/** What the till can't do is told in the outcome; only the unforeseen is thrown. */
export async function handleHubCommand(command: HubCommand, hub: HubDeps): Promise<HubCommandOutcome> {
  const run = HANDLERS[command.type] as (hub: HubDeps, command: HubCommand) => Outcome;
  return run(hub, command);
}
