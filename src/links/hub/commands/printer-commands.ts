import { messageOf } from '../../../domain/message-of';
import { NOT_OFFERED_TEXTS } from '../../../print/texts/off-reasons';
import type { ConfigResult } from '../../../printers/fiscal/readings/configuration';
import { activeFiscalPrinterIds, fiscalRefusal, printReports } from '../../iot/commands/print-reports';
import type { HubDeps } from '../hub-deps';
import { done, refused, type HubCommandOutcome } from './command-outcome';
import type { HubCommands, OnPrinter } from './hub-command';

/** How long a printer that restarts is left alone. */
const RESTART_QUIET_SECONDS = 60;

type Need = keyof typeof NOT_OFFERED_TEXTS | 'restart';

function refusalOf(hub: HubDeps, printerId: string, need: Need): string | null {
  const refusal = fiscalRefusal(hub, printerId);
  if (refusal !== null || hub.fiscal.capabilities(printerId)?.[need]) return refusal;
  if (need !== 'restart') return NOT_OFFERED_TEXTS[need];
  const name = hub.fiscalPrinters.find(({ id }) => id === printerId)?.name;
  return `«${name}»: questo modello non espone il riavvio`;
}

type Work = (fiscal: HubDeps['fiscal'], printerId: string) => Promise<HubCommandOutcome>;
type Run<Command> = (hub: HubDeps, command: Command) => Promise<HubCommandOutcome>;

async function onPrinter(hub: HubDeps, printerId: string, need: Need, work: Work): Promise<HubCommandOutcome> {
  const refusal = refusalOf(hub, printerId, need);
  if (refusal !== null) return refused(refusal);
  return work(hub.fiscal, printerId).catch((error: unknown) => refused(messageOf(error)));
}

const runOnPrinter =
  (need: Need, work: Work): Run<OnPrinter> =>
  (hub, { printerId }) =>
    onPrinter(hub, printerId, need, work);

const runReport =
  (report: 'x' | 'z'): Run<OnPrinter> =>
  async (hub, { printerId }) => {
    const printerIds = printerId === 'all' ? activeFiscalPrinterIds(hub) : [printerId];
    const { detail, error } = await printReports(hub, report, `${report}_report`, printerIds);
    return error === null ? done(detail) : refused(error, detail);
  };

function configurationRefusal(result: Exclude<ConfigResult, { ok: true }>): string {
  if (result.code === 'day_open') return 'Fai prima la chiusura Z';
  const text = {
    unsupported: 'Questa stampante non supporta questa impostazione',
    printer_error: 'La stampante ha rifiutato',
  }[result.code];
  return result.detail ? `${text}: ${result.detail}` : text;
}

export const PRINTER_COMMANDS = {
  x_report: runReport('x'),
  z_report: runReport('z'),
  restart: runOnPrinter('restart', async (fiscal, id) => {
    await fiscal.restart(id);
    return done({ restarting: true, quietSeconds: RESTART_QUIET_SECONDS });
  }),
  get_rt_info: runOnPrinter('info', async (fiscal, id) => done({ info: await fiscal.readInfo(id) })),
  configure_rt: (hub, { printerId, change }) =>
    onPrinter(hub, printerId, 'configure', async (fiscal) => {
      const result = await fiscal.configure(printerId, change);
      return result.ok ? done({ result }) : refused(configurationRefusal(result), { result });
    }),
  read_rt_settings: runOnPrinter('settings', async (fiscal, id) => done({ settings: await fiscal.readSettings(id) })),
  read_z_report: runOnPrinter('zReport', async (fiscal, id) => {
    const zReport = await fiscal.readZReport(id);
    const zReportSaving = fiscal.zReportSaving(id);
    return done({ zReport, ...(zReportSaving !== null && { zReportSaving }) });
  }),
  read_ereceipt_outcomes: runOnPrinter('ereceiptOutcomes', async (fiscal, id) =>
    done({ outcomes: await fiscal.readEreceiptOutcomes(id) }),
  ),
} satisfies { [Type in keyof HubCommands]?: Run<HubCommands[Type]> };
