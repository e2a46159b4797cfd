import { serverAnswered } from '../../../api/graphql-executor';
import type { PrinterHealth } from '../../../printers/fiscal/readings/printer-health';
import type { HealthPatch } from '../../stack/print-stack-deps';
import type { HeardOfRt } from './printer-readings';

const FIELDS = ['reachable', 'ereceiptRefusal', 'health', 'paperLow'] as const;

export const serverHealthOf = (health: PrinterHealth): NonNullable<HealthPatch['health']> =>
  health === 'ok' || health === 'paper_low' ? 'ready' : health;

/** Null when the cloud knows it all. */
export function pendingPatch(wanted: HealthPatch, sent: HealthPatch): HealthPatch | null {
  const news = FIELDS.filter((field) => wanted[field] !== undefined && wanted[field] !== sent[field]);
  return news.length > 0 ? Object.fromEntries(news.map((field) => [field, wanted[field]])) : null;
}

/** Older clouds don't know every field. */
const isRefused = (field: string, error: unknown) =>
  serverAnswered(error) && error.message.includes(`Field "${field}" is not defined by type`);

interface Known {
  wanted: HealthPatch;
  /** As the cloud last accepted it. */
  sent: HealthPatch;
  isSending: boolean;
  ereceiptEnabled: boolean | null;
}

export interface RtHealthReporter {
  /** Never waits and never fails. What didn't get through goes with the next note. */
  note(printerId: string, fields: HealthPatch): void;
  /** The back office has another wish about digital receipts: an old refusal is news again. */
  catalog(printerId: string, ereceiptEnabled: boolean): void;
}

export function createRtHealthReporter(
  send: (printerId: string, patch: HealthPatch) => Promise<void>,
  onFailure: (printerId: string, error: unknown) => void,
): RtHealthReporter {
  const printers = new Map<string, Known>();
  const unknownToCloud = new Set<'health' | 'paperLow'>();

  function knownOf(printerId: string): Known {
    const known = printers.get(printerId) ?? { wanted: {}, sent: {}, isSending: false, ereceiptEnabled: null };
    printers.set(printerId, known);
    return known;
  }

  async function sendNews(printerId: string): Promise<void> {
    const known = knownOf(printerId);
    if (known.isSending) return;
    const wanted = { ...known.wanted };
    for (const field of unknownToCloud) delete wanted[field];
    const patch = pendingPatch(wanted, known.sent);
    if (!patch) return;
    known.isSending = true;
    try {
      await send(printerId, patch);
      known.isSending = false;
    } catch (error) {
      known.isSending = false;
      onFailure(printerId, error);
      const refused = (['health', 'paperLow'] as const).filter((field) => field in patch && isRefused(field, error));
      refused.forEach((field) => unknownToCloud.add(field));
      if (refused.length > 0) for (const id of printers.keys()) void sendNews(id);
      return;
    }
    Object.assign(known.sent, patch);
    void sendNews(printerId);
  }

  return {
    note(printerId, fields) {
      Object.assign(knownOf(printerId).wanted, fields);
      void sendNews(printerId);
    },
    catalog(printerId, ereceiptEnabled) {
      const known = knownOf(printerId);
      if (known.ereceiptEnabled !== null && known.ereceiptEnabled !== ereceiptEnabled) {
        delete known.wanted.ereceiptRefusal;
        delete known.sent.ereceiptRefusal;
      }
      known.ereceiptEnabled = ereceiptEnabled;
    },
  };
}

/** One that is silent may still have been well, so the cloud keeps what it knew. */
export function healthNewsOf({ reading: { reachable, health }, wasAsked }: HeardOfRt): HealthPatch {
  if (!reachable) return { reachable };
  return { reachable, health: serverHealthOf(health), ...(wasAsked && PAPER_LOW[health]) };
}

/** A printer in trouble doesn't say how much paper it has left. */
const PAPER_LOW: Partial<Record<PrinterHealth, HealthPatch>> = {
  ok: { paperLow: false },
  paper_low: { paperLow: true },
};
