import type { AssetHistoryEntry } from '../../../api/operations/works/assets';
import type { AssetHistoryEntryKind } from '../../../api/schema-enums';
import { joined } from '../../../domain/joined';
import { shortDayLabel } from '../../../domain/works/labels/day-labels';
import { dayOfInstant } from '../../../domain/works/times/days-in-zone';

export interface HistoryLine {
  title: string;
  detail: string | null;
  /** Empty when nobody can tell. */
  day: string;
}

type Texts = Record<'title' | 'subtitle' | 'workTitle', string> & Pick<AssetHistoryEntry, 'workNumber'>;

type Line = (texts: Texts) => [title: string, detail: string];

const LINES: Record<AssetHistoryEntryKind, Line> = {
  PLACEMENT: ({ title, subtitle, workTitle }) => [
    `Portato in ${title || 'sede'}`,
    joined(' · ', subtitle, workTitle && `con ${workTitle}`),
  ],
  DOWNTIME: ({ title }) => [title ? `Fuori servizio: ${title}` : 'Fuori servizio', ''],
  TASK: ({ title, subtitle, workTitle }) => [title || workTitle || 'Compito', subtitle],
  WORK: ({ title, subtitle, workTitle, workNumber }) => [
    workTitle || (workNumber === null ? 'Intervento' : `Intervento n. ${workNumber}`),
    joined(' · ', title, subtitle),
  ],
  REPORT: ({ title }) => [title ? `Segnalazione: «${title}»` : 'Segnalazione', ''],
};

/** The cloud may tell of something that this till has no words for. */
const otherLine: Line = ({ title, subtitle, workTitle }) => [title || workTitle || 'Altro', subtitle];

export function historyLine(entry: AssetHistoryEntry, timeZone: string): HistoryLine {
  const textOf = (text: string | null) => text?.trim() ?? '';
  const lineOf = Object.hasOwn(LINES, entry.kind) ? LINES[entry.kind] : otherLine;
  const [title, detail] = lineOf({
    title: textOf(entry.title),
    subtitle: textOf(entry.subtitle),
    workTitle: textOf(entry.workTitle),
    workNumber: entry.workNumber ?? null,
  });
  const day = dayOfInstant(entry.date, timeZone);
  return { title, detail: detail || null, day: day === null ? '' : shortDayLabel(day) };
}
