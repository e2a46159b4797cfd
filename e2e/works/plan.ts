import type { World } from '../../dev/world';
import type { Job } from './technician';

const HOUR_MS = 3_600_000;

const round = (name: string): Job => ({ title: `Giro ${name}` });

/** What each has to do alone, in this order. */
export const JOBS = {
  bruno: [
    { title: 'Sanificazione del mese', assets: ['SPI-003', 'SPI-004', 'FRI-001'] },
    { title: 'Montare la macchina del caffè e provarla.', isAssembly: true },
    { title: 'Consegnare il frigo nuovo e far firmare.', assets: ['FRI-003'] },
    round('del porto'),
  ],
  anna: [
    { title: 'La spina perde pressione.', assets: ['SPI-001'] },
    ...['dei filtri', 'dei bar', 'di Sturla', 'delle spine'].map(round),
  ],
} satisfies Record<string, readonly Job[]>;

/** What they have to do together. */
export const SHARED: Job = { title: 'Cambio del banco', isAssembly: true };

const titleOf = ({ title, instructions }: { title: string | null; instructions: string | null }) =>
  title ?? instructions!.split('\n')[0]!;

/** All of it is for today, at customers whom the office knows well. Answers the ids by title. */
export function planDay({ cloud: { state } }: World): ReadonlyMap<string, string> {
  const { works, workLines, workSegments, customers, contacts, checklistTemplates } = state;
  for (const customer of customers) customers.put({ ...customer, kind: 'fiscal' });
  for (const contact of contacts) contacts.put({ ...contact, email: 'cliente@posta.test' });
  // Signatures on questions are given on the web.
  for (const template of checklistTemplates) {
    checklistTemplates.put({ ...template, fields: template.fields.filter(({ kind }) => kind !== 'SIGNATURE') });
  }
  // Planned for the morning, a phone would propose those hours.
  const now = Date.now();
  const planned = { plannedStartAt: new Date(now).toISOString(), plannedEndAt: new Date(now + HOUR_MS).toISOString() };
  const shared = { ...works.get('int-in-due')!, ...planned };
  works.put(shared);
  workSegments.delete('int-in-due-ore-1');
  workLines.put({ ...workLines.get('int-montaggio-montaggio')!, id: 'int-in-due-montaggio', workId: shared.id });
  const labour = workLines.get('int-in-due-manodopera')!;

  const ids = new Map([[SHARED.title, shared.id]]);
  for (const [name, jobs] of Object.entries(JOBS)) {
    for (const { title } of jobs) {
      const known = [...works].find((work) => titleOf(work) === title);
      const id = known?.id ?? `giro-${ids.size}`;
      const work = known ?? { ...shared, title, number: 2000 + ids.size };
      works.put({ ...work, ...planned, id, assignedStaffIds: [`dip-${name}`] });
      if (!known) workLines.put({ ...labour, id: `${id}-manodopera`, workId: id });
      ids.set(title, id);
    }
  }
  return ids;
}
