import { expect, it } from 'vitest';
import type { WorkListItem as Work } from '../../../api/operations/works/works';
import { wallClockToInstant } from '../../../domain/time/wall-clock';
import { INITIAL_VIEW_FILTER } from '../home/view-filter';
import { workListItems } from './list-items';

const ROME = 'Europe/Rome';
const TODAY = '2026-03-06';
const at = (time: string | undefined) => (time ? wallClockToInstant(`2026-03-${time}`, ROME) : null);

const work = (id: string, start?: string, end?: string, more: Partial<Work> = {}) =>
  ({
    id,
    number: null,
    kind: 'INTERVENTION',
    title: id,
    status: 'scheduled',
    plannedStartAt: at(start),
    plannedEndAt: at(end),
    assignedStaff: [],
    ...more,
  }) as unknown as Work;

const WORKS = [
  work('senza data'),
  work('domani', '07T09:00', '07T10:00'),
  work('di ieri', '05T20:00', '05T21:00'),
  work('di notte', '05T23:30'),
  work('fatto', '06T07:00', '06T08:00', { status: 'done' }),
  work('lungo', '05T20:00', '07T08:00'),
  work('stasera', '06T22:00', '07T02:00'),
];

function lines(chosen: Partial<typeof INITIAL_VIEW_FILTER>) {
  const view = {
    filter: { ...INITIAL_VIEW_FILTER, ...chosen },
    today: TODAY,
    timeZone: ROME,
    customerNames: new Map(),
  };
  return workListItems(WORKS, view).map((item) =>
    item.type === 'header' ? [item.lead, item.text].filter(Boolean).join(' ') : `${item.title}: ${item.when}`,
  );
}

it('lists what is still to come from today on, and what has no date at the end', () => {
  expect(lines({})).toEqual([
    'OGGI venerdì 06/03/2026',
    'lungo: Tutto il giorno',
    'di notte: fino alle 00:30',
    'stasera: 22:00',
    'DOMANI sabato 07/03/2026',
    'domani: 09:00 – 10:00',
    'DA PIANIFICARE',
    'senza data: Senza data',
  ]);
});

it('lists what is over when it was asked for, the newest day first', () => {
  const headings = lines({ choice: 'done' }).filter((line) => !line.includes(': '));
  expect(headings).toEqual([
    'DOMANI sabato 07/03/2026',
    'OGGI venerdì 06/03/2026',
    'giovedì 05/03/2026',
    'DA PIANIFICARE',
  ]);
  expect(lines({ day: 'unplanned' })).toEqual(['DA PIANIFICARE', 'senza data: Senza data']);
});
