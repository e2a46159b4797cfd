import { isRecord, type JsonObject } from '../../../domain/json';
import { filledText } from '../../../domain/json-shape';
import type { RtConfigChange } from '../../../printers/fiscal/readings/configuration';
import { readRtConfigChange } from './rt-config-change';

type Plain = Record<never, never>;
/** "all" stands for every printer that this till drives, where a report is asked for. */
export interface OnPrinter {
  printerId: string;
}
interface InEnvironment {
  /** The cloud that the command comes from. */
  env: string;
}

/** What the cloud, and the till's own screens, can have the hub do, with what each needs to know. */
export interface HubCommands {
  get_status: Plain;
  x_report: OnPrinter;
  z_report: OnPrinter;
  restart: OnPrinter;
  pause_queue: Plain;
  resume_queue: Plain;
  verify_emissions: Plain;
  /** Of all sheets that are out, or of those that somebody was asked about. */
  delete_completed: { ids?: readonly string[] };
  fetch_receipts: Plain;
  emit_all_failed: Plain;
  set_realtime: { realtimeEnabled: boolean };
  get_rt_info: OnPrinter;
  configure_rt: OnPrinter & { change: RtConfigChange };
  read_rt_settings: OnPrinter;
  read_z_report: OnPrinter;
  read_ereceipt_outcomes: OnPrinter;
  reconcile_now: InEnvironment;
  force_z: InEnvironment;
  release_block: InEnvironment;
}

export type HubCommandType = keyof HubCommands;
export type HubCommand = { [Type in HubCommandType]: { type: Type } & HubCommands[Type] }[HubCommandType];

type ParsedHubCommand =
  | { ok: true; message: { commandId: string; command: HubCommand } }
  /** Without an id there is nobody to answer. */
  | { ok: false; commandId: string | null; error: string };

/** Answers what is wrong, in words, when something is. */
type Read<Fields> = (message: JsonObject) => Fields | string;

const plain = () => ({});

const anyPrinter: Read<OnPrinter> = ({ printerId }) =>
  filledText(printerId) === null ? 'printerId mancante' : { printerId: String(printerId) };

const onePrinter =
  (deed: string): Read<OnPrinter> =>
  (message) =>
    message.printerId === 'all' ? `si ${deed} una stampante per volta` : anyPrinter(message);

const configuredPrinter = onePrinter('configura');

const environment: Read<InEnvironment> = ({ env }) =>
  filledText(env) === null ? 'ambiente mancante' : { env: String(env) };

const READ: { [Type in HubCommandType]: Read<HubCommands[Type]> } = {
  get_status: plain,
  x_report: anyPrinter,
  z_report: anyPrinter,
  restart: onePrinter('riavvia'),
  pause_queue: plain,
  resume_queue: plain,
  verify_emissions: plain,
  delete_completed: plain,
  fetch_receipts: plain,
  emit_all_failed: plain,
  set_realtime: ({ realtimeEnabled }) =>
    typeof realtimeEnabled === 'boolean' ? { realtimeEnabled } : 'realtimeEnabled deve essere un booleano',
  get_rt_info: onePrinter('legge'),
  configure_rt(message) {
    const printer = configuredPrinter(message);
    if (typeof printer === 'string') return printer;
    const change = readRtConfigChange(message.change);
    return change ? { ...printer, change } : 'change non valido';
  },
  read_rt_settings: onePrinter('legge'),
  read_z_report: onePrinter('legge'),
  read_ereceipt_outcomes: onePrinter('legge'),
  reconcile_now: environment,
  force_z: environment,
  release_block: environment,
};

const isType = (type: string): type is HubCommandType => Object.hasOwn(READ, type);

export function parseHubCommand(message: unknown): ParsedHubCommand {
  if (!isRecord(message)) return { ok: false, commandId: null, error: 'payload non è un oggetto' };
  const commandId = filledText(message.commandId);
  if (commandId === null) return { ok: false, commandId, error: 'commandId mancante' };
  const refused = (error: string) => ({ ok: false, commandId, error }) as const;
  const type = filledText(message.type);
  if (type === null) return refused('type mancante');
  if (!isType(type)) return refused(`comando sconosciuto: ${type}`);
  const fields = READ[type](message);
  if (typeof fields === 'string') return refused(`${type}: ${fields}`);
  return { ok: true, message: { commandId, command: { type, ...fields } as HubCommand } };
}
