import { messageOf } from '../../../domain/message-of';
import { log } from '../../../platform/log';
import type { FiscalResult } from '../../../printers/fiscal/documents/fiscal-result';
import type { FiscalAdapter } from '../../../printers/fiscal/fiscal-adapter';
import type { FiscalPrinterConfig } from '../../../printers/fiscal/printer-config';
import type { ConfigResult, SettingsVerdict } from '../../../printers/fiscal/readings/configuration';
import { isWithin } from '../is-within';
import type { RtHealthReporter } from '../printers/health-reporter';

/** A printer whose settings couldn't be read, or that didn't take a change, is asked again after this time. */
export const UNREAD_VERIFY_RETRY_MS = 600_000;
/** How long the back office may take to learn what somebody has set at the till. */
export const ERECEIPT_CONFIGURED_TTL_MS = 900_000;

/** The printer and the back office don't agree about digital receipts. */
export interface RtSettingAlert {
  printerId: string;
  printerName: string;
  setting: 'ereceipt';
  outcome: 'not_applied' | 'unread' | 'kept' | 'reapplied' | 'refused';
  detail: string | null;
  at: string;
}

type Mode = 'digital' | 'paper';
const modeFor = (enabled: boolean): Mode => (enabled ? 'digital' : 'paper');

interface PrinterSetting {
  /** What the back office wanted when the printer was last looked at. `retryFrom` is set when that came to nothing. */
  checked: { enabled: boolean; retryFrom: number | null } | null;
  inCatalog: boolean | null;
  /** A wish of the back office that the printer doesn't know yet. */
  toWrite: boolean | null;
  byOperator: { enabled: boolean; at: number } | null;
  /** As the printer was last seen or set. */
  mode: Mode | null;
}

const reasonOf = (result: ConfigResult) => (result.ok ? null : 'detail' in result ? result.detail : result.code);

export type DigitalReceiptSetting = ReturnType<typeof createDigitalReceiptSetting>;

/** Keeps each printer's digital receipts as the back office wants them, and tells where that can't be. */
export function createDigitalReceiptSetting(now: () => Date, reporter: Pick<RtHealthReporter, 'note'>) {
  const printers = new Map<string, PrinterSetting>();
  const alerts = new Map<string, RtSettingAlert>();

  function settingOf(printerId: string): PrinterSetting {
    const blank = { checked: null, inCatalog: null, toWrite: null, byOperator: null, mode: null };
    const setting = printers.get(printerId) ?? blank;
    printers.set(printerId, setting);
    return setting;
  }

  function raise({ id, name }: FiscalPrinterConfig, outcome: RtSettingAlert['outcome'], detail: string | null): void {
    const at = now().toISOString();
    alerts.set(id, { printerId: id, printerName: name, setting: 'ereceipt', outcome, detail, at });
  }

  const noteRefusal = (printerId: string, ereceiptRefusal: string | null) =>
    reporter.note(printerId, { ereceiptRefusal });

  function agree(printerId: string, mode: Mode): void {
    settingOf(printerId).mode = mode;
    alerts.delete(printerId);
    noteRefusal(printerId, null);
  }

  /** Whether somebody has to look at the printer now. Takes note of what the back office wants. */
  function isDue(setting: PrinterSetting, wanted: boolean, at: number): boolean {
    const { byOperator, inCatalog } = setting;
    if (inCatalog !== null && inCatalog !== wanted) setting.toWrite = byOperator?.enabled === wanted ? null : wanted;
    setting.inCatalog = wanted;
    if (byOperator) {
      const differs = byOperator.enabled !== wanted;
      if (differs && isWithin(ERECEIPT_CONFIGURED_TTL_MS, byOperator.at, at)) return false;
      setting.byOperator = null;
      if (differs) setting.checked = null;
    }
    const { checked } = setting;
    if (checked?.enabled !== wanted) return true;
    return checked.retryFrom !== null && !isWithin(UNREAD_VERIFY_RETRY_MS, checked.retryFrom, at);
  }

  async function checkIfDue(adapter: FiscalAdapter, config: FiscalPrinterConfig): Promise<void> {
    if (!adapter.verifySettings) return;
    const { id, ereceiptEnabled: wanted } = config;
    const setting = settingOf(id);
    const at = now().getTime();
    if (!isDue(setting, wanted, at)) return;
    const isDone =
      setting.toWrite === wanted ? await write(adapter, config) : judge(await adapter.verifySettings(), config);
    setting.checked = { enabled: wanted, retryFrom: isDone ? null : at };
  }

  /** Answers whether the printer took it. */
  async function write(adapter: FiscalAdapter, config: FiscalPrinterConfig): Promise<boolean> {
    const { id: printerId, ereceiptEnabled: enabled } = config;
    const result = await configure(adapter, enabled);
    const change = { printerId, setting: 'ereceipt', enabled };
    if (result.ok) {
      settingOf(printerId).toWrite = null;
      log.info('rt_setting_applied', change);
      agree(printerId, modeFor(enabled));
      return true;
    }
    const detail = reasonOf(result);
    log.warn('rt_setting_apply_failed', { ...change, detail });
    if (enabled && result.code !== 'unsupported') noteRefusal(printerId, 'refused');
    raise(config, 'not_applied', detail);
    return false;
  }

  /** Answers whether the printer's settings could be read. */
  function judge(verdict: SettingsVerdict, config: FiscalPrinterConfig): boolean {
    const { id: printerId, ereceiptEnabled: wanted } = config;
    const setting = settingOf(printerId);
    const about = { printerId, setting: 'ereceipt' };
    switch (verdict.status) {
      case 'in_sync':
        agree(printerId, modeFor(wanted));
        return true;
      case 'unread':
        log.warn('stampa fiscale: impostazioni della RT non rilette', printerId, verdict.detail);
        setting.mode = null;
        if (wanted) raise(config, 'unread', verdict.detail);
        return false;
      case 'kept':
        log.warn('rt_setting_diverges', about);
        setting.mode = 'digital';
        raise(config, 'kept', null);
        return true;
      case 'diverged': {
        const detail = reasonOf(verdict.reapplied);
        if (verdict.reapplied.ok) log.warn('rt_setting_reapplied', about);
        else log.warn('rt_setting_reapply_failed', { ...about, detail });
        setting.mode = modeFor(verdict.reapplied.ok);
        raise(config, verdict.reapplied.ok ? 'reapplied' : 'refused', detail);
        noteRefusal(printerId, verdict.reapplied.ok ? null : 'refused');
        return true;
      }
    }
  }

  return {
    checkIfDue,
    alerts: () => [...alerts.values()],
    modeOf: (printerId: string) => printers.get(printerId)?.mode ?? null,

    /** The printer may have been changed since: it is looked at again. */
    forgetCheck: (printerId: string) => void (settingOf(printerId).checked = null),

    /** Somebody has set it at the till. */
    noteOperatorChange(printerId: string, enabled: boolean): void {
      const setting = settingOf(printerId);
      setting.checked = { enabled, retryFrom: null };
      setting.byOperator = { enabled, at: now().getTime() };
      agree(printerId, modeFor(enabled));
    },

    /** How switching the printer to digital went for one document. */
    noteDocument(config: FiscalPrinterConfig, outcome: NonNullable<FiscalResult['ereceipt']>): void {
      const { id: printerId } = config;
      if (outcome.applied) {
        if (alerts.get(printerId)?.outcome === 'refused') alerts.delete(printerId);
        return noteRefusal(printerId, null);
      }
      const { detail = null, reason = 'refused' } = outcome;
      log.warn('rt_setting_reapply_failed', { printerId, setting: 'ereceipt', detail });
      raise(config, 'refused', detail);
      noteRefusal(printerId, reason);
    },
  };
}

async function configure(adapter: FiscalAdapter, enabled: boolean): Promise<ConfigResult> {
  try {
    const result = await adapter.configure?.({ kind: 'ereceipt', enabled });
    return result ?? { ok: false, code: 'unsupported', detail: 'unsupported' };
  } catch (error) {
    return { ok: false, code: 'printer_error', detail: messageOf(error) };
  }
}
