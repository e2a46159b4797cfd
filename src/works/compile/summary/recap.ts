import { counted } from '../../../domain/counted';
import { billedLineId, hourlyLines } from '../../../domain/works/billed-hours';
import type { FieldWork } from '../../../domain/works/field-work';
import { periodsLabel } from '../../../domain/works/labels/time-labels';
import { staffNamesLabel } from '../../../domain/works/labels/work-labels';
import { houseNow } from '../../../store/server-clock';
import { assetProgress, doneAssetIds } from '../../data/assets/done-assets';
import { groupProgress, workLevelGroups } from '../cards/detail-cards';
import { hoursByPerson, ownHoursOf, staffWithoutHours } from '../hours/own-hours';
import { localReportText } from './local-report-text';

interface RecapRow {
  label: string;
  value: string;
}

/** All that was done, before whoever did it declares it done. */
export function recapOf(work: FieldWork, timeZone: string, staffMemberId?: string | null): RecapRow[] {
  const { done, expected } = assetProgress(work.expectedAssets, doneAssetIds(work));
  const groups = workLevelGroups(work);
  const answered = groups.reduce((total, group) => total + groupProgress(group).answered, 0);
  const hasReport = localReportText(work) !== null;
  const now = houseNow();
  const own = ownHoursOf(work, staffMemberId);
  const hours = periodsLabel(own, timeZone, now) || hoursByPerson(work, staffMemberId, timeZone, now);
  const silent = staffWithoutHours(work).filter(({ id }) => id !== staffMemberId);
  // With a single service there is nothing to choose: they go there.
  const unbilled = own.filter((segment) => billedLineId(work.lines, segment) === null);
  const rows: (RecapRow & { shown?: boolean })[] = [
    { label: 'Beni', shown: expected > 0, value: `${done} di ${expected}` },
    { label: 'Servizi', value: work.lines.map(({ name }) => name).join(', ') || 'Nessuno' },
    {
      label: 'Cosa hai fatto',
      shown: groups.length > 0,
      value: `${counted(answered, 'risposta', 'risposte')}${hasReport ? ' · rapporto pronto' : ''}`,
    },
    { label: 'Rapporto', shown: groups.length === 0 && hasReport, value: 'scritto dalle risposte' },
    { label: 'Orari', value: hours || 'Mancano' },
    {
      label: 'Ancora senza ore',
      // Who is a colleague, this device has to know first.
      shown: work.kind !== 'TASK' && staffMemberId !== undefined && silent.length > 0,
      value: staffNamesLabel(silent) ?? '',
    },
    {
      label: 'Ore su nessun servizio',
      shown: unbilled.length > 0 && hourlyLines(work.lines).length > 0,
      value: `${periodsLabel(unbilled, timeZone, now)}: scegli quale in «Quanto ci hai messo?»`,
    },
    { label: 'Note', value: notesText(work.notes.length) },
    { label: 'Firma', value: work.customerSignerName || 'Saltato' },
  ];
  return rows.filter(({ shown = true }) => shown).map(({ label, value }) => ({ label, value }));
}

function notesText(count: number): string {
  if (count === 0) return 'Saltato';
  return counted(count, 'nota', 'note');
}
