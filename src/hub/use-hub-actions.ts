import { useState } from 'react';
import { isRecord } from '../domain/json';
import { messageOf } from '../domain/message-of';
import type { HubCommandOutcome } from '../links/hub/commands/command-outcome';
import type { HubCommand } from '../links/hub/commands/hub-command';
import { requeuedText } from '../links/hub/commands/requeue-jobs';
import { hubService } from '../links/hub/hub';
import { probeActivePrinter } from '../print/stack/active-printer-probe';
import { healthText } from '../print/texts/health-text';
import { useOneAtATime } from '../ui/use-one-at-a-time';
import { rtInfoRows, type RtInfoRow } from './printers/rt-info-rows';

/** What came of a command, for whoever gave it. */
export function commandOutcomeText({ ok, error = 'rifiutato', detail }: HubCommandOutcome): string {
  if (!ok) return error;
  if (!isRecord(detail) || typeof detail.requeued !== 'number') return 'richiesto';
  return requeuedText(detail.requeued, typeof detail.notFiscalHub === 'number' ? detail.notFiscalHub : 0);
}

async function probe(printerId: string): Promise<string> {
  const result = await probeActivePrinter(printerId);
  if (result.status === 'skipped') return `saltata — ${result.reason}`;
  const { health, detail } = result.reading;
  return healthText(health ?? 'out_of_service', detail);
}

interface RtSheet {
  printerName: string;
  rows: RtInfoRow[];
}

/** What can be done on the hub's page: one thing at a time, each with a line that says how it ended. */
export function useHubActions() {
  const [busy, runAlone] = useOneAtATime();
  const [outcome, setOutcome] = useState<string | null>(null);
  const [sheet, setSheet] = useState<RtSheet | null>(null);

  /** Null leaves no line. */
  const run = (title: string, work: () => Promise<string | null>) =>
    void runAlone(async () => {
      setOutcome(null);
      const ending = await work().catch(messageOf);
      setOutcome(ending === null ? null : `${title}: ${ending}`);
    });

  return {
    busy,
    outcome,
    sheet,
    closeSheet: () => setSheet(null),

    command: (command: HubCommand, title: string) =>
      run(title, async () => commandOutcomeText(await hubService.runHubCommandLocally(command))),

    probe: (printerId: string, name: string) => run(`Prova «${name}»`, () => probe(printerId)),

    readInfo(printerId: string, name: string): void {
      const title = `Leggi dati RT «${name}»`;
      run(title, async () => {
        const fiscal = hubService.getHubDeps()?.fiscal;
        if (!fiscal) return null;
        setOutcome(`${title}: lettura in corso…`);
        const info = await fiscal.readInfo(printerId);
        setSheet({ printerName: name, rows: rtInfoRows(info, fiscal.vendor(printerId)) });
        return null;
      });
    },
  };
}
