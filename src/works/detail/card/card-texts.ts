import type { WorkCustomerItem } from '../../../api/operations/works/work-customers';
import { joined } from '../../../domain/joined';
import type { FieldWork } from '../../../domain/works/field-work';
import { hoursLabel } from '../../../domain/works/labels/time-labels';
import { addressLine, contractLabel, staffNamesLabel } from '../../../domain/works/labels/work-labels';
import { lineQuantityLabel } from '../../../domain/works/quantities';
import { houseNow } from '../../../store/server-clock';
import {
  DETAIL_CARD_LABEL,
  groupProgress,
  workLevelGroups,
  type WorkCard,
  type WorkCardAction,
  type WorkCardId,
} from '../../compile/cards/detail-cards';
import { hoursByPerson } from '../../compile/hours/own-hours';
import { ASSET_STATE_TEXT, assetStates, doneAssetIds } from '../../data/assets/done-assets';

const ACTION_LABEL: Record<WorkCardAction, string> = {
  customer: 'Completa',
  web: 'Contratto',
  assets: 'Scansiona',
  services: 'Aggiungi',
  checklists: 'Rispondi',
  notes: 'Aggiungi',
  hours: 'Aggiungi',
  photos: 'Aggiungi',
  signature: 'Aggiungi',
};

/** What is filled already is changed; only machines are scanned one after the other. */
const CHANGED_ONCE_FILLED: readonly WorkCardAction[] = [
  'services',
  'checklists',
  'notes',
  'hours',
  'photos',
  'signature',
];

export function cardActionLabel({ action, filled }: Pick<WorkCard, 'action' | 'filled'>): string | undefined {
  if (action === null) return undefined;
  return filled && CHANGED_ONCE_FILLED.includes(action) ? 'Modifica' : ACTION_LABEL[action];
}

export function cardTitle(id: WorkCardId, work: FieldWork): string {
  const title = DETAIL_CARD_LABEL[id];
  if (id !== 'assets') return title;
  const done = doneAssetIds(work);
  const doneCount = work.expectedAssets.filter(({ assetId }) => done.has(assetId)).length;
  return `${title} · ${doneCount} di ${work.expectedAssets.length}`;
}

interface CardFacts {
  work: FieldWork;
  /** Null while the list is on its way, and for a customer whom one may not see. */
  customer: WorkCustomerItem | null;
  /** Who looks at it: their own hours need no name. */
  staffMemberId?: string | null;
  timeZone: string;
  /** The work can't be closed without this card. */
  required?: boolean;
}

export const customerPhone = ({ work, customer }: Pick<CardFacts, 'work' | 'customer'>): string | null =>
  work.contacts[0]?.phone?.trim() || customer?.phone?.trim() || null;

const orElse = (lines: string[], nothing: string) => (lines.length > 0 ? lines : [nothing]);

const LINES: Record<WorkCardId, (facts: CardFacts) => string[]> = {
  customer(facts) {
    const phone = customerPhone(facts);
    return [facts.customer?.displayName ?? 'Cliente', ...(phone ? [phone] : [])];
  },
  contract: ({ work }) => [contractLabel(work.contract) ?? 'Contratto collegato'],
  where: ({ work }) => [addressLine(work.address) ?? 'Nessun indirizzo'],
  todo: ({ work }) => [work.instructions?.trim() ? work.instructions : 'Niente di scritto'],
  assets({ work }) {
    const states = assetStates(work);
    return work.expectedAssets.map(
      ({ assetId, code }) => `${code ?? assetId} · ${ASSET_STATE_TEXT[states.get(assetId)!]}`,
    );
  },
  services: ({ work }) =>
    orElse(
      work.lines.map((line) => joined(' · ', line.name, line.hourly ? 'dagli orari' : lineQuantityLabel(line))),
      'Nessun servizio',
    ),
  checklists: ({ work }) =>
    workLevelGroups(work).map((group) => {
      const { answered, total } = groupProgress(group);
      return `${group.name} · ${answered} di ${total} risposte`;
    }),
  notes: ({ work, required }) =>
    orElse(
      work.notes.map(({ body }) => body),
      required ? 'Nessuna nota' : 'Facoltative',
    ),
  hours({ work, staffMemberId, timeZone }) {
    if (work.segments.length === 0) return ['Da compilare'];
    return [`${hoursByPerson(work, staffMemberId, timeZone, houseNow())} · ${hoursLabel(work.totalSeconds)}`];
  },
  people: ({ work }) => [staffNamesLabel(work.assignedStaff) ?? 'Nessuno'],
  photos: () => [],
  signature({ work }) {
    const name = work.customerSignerName?.trim();
    return [name ? `Firmato da ${name}` : 'Facoltativa'];
  },
};

/** What a card says: the first line counts, the others explain. */
export const cardLines = (id: WorkCardId, facts: CardFacts): string[] => LINES[id](facts);
