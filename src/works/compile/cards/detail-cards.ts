import type { WorkCapabilities } from '../../../domain/works/capabilities';
import { isOpenWork, type FieldChecklist, type FieldWork } from '../../../domain/works/field-work';
import { assetStates } from '../../data/assets/done-assets';

export const DETAIL_CARD_LABEL = {
  customer: 'Cliente',
  contract: 'Contratto',
  where: 'Dove',
  todo: 'Da fare',
  assets: 'Beni',
  services: 'Servizi',
  checklists: 'Cosa hai fatto',
  notes: 'Note',
  hours: 'Orari',
  people: 'Persone',
  photos: 'Foto',
  signature: 'Firma',
} as const;

/** What is missing of a customer who is known. */
const TO_COMPLETE = 'Dati fiscali del cliente';
const SIGNATURE = 'Firma (si compila dal web)';

export type WorkCardId = keyof typeof DETAIL_CARD_LABEL;
export type WorkCardAction =
  | 'customer'
  | 'web'
  | Extract<WorkCardId, 'assets' | 'services' | 'checklists' | 'notes' | 'hours' | 'photos' | 'signature'>;

/** One part of a work as its technician sees it. */
export interface WorkCard {
  id: WorkCardId;
  required: boolean;
  filled: boolean;
  action: WorkCardAction | null;
}

interface DetailCards {
  /** In the order in which they are shown. */
  cards: WorkCard[];
  /** The titles of those that are required and not filled. */
  missing: string[];
  primary: 'compile' | 'done' | null;
}

/** The checklists about the work as a whole. */
export const workLevelGroups = ({ checklists }: Pick<FieldWork, 'checklists'>): FieldChecklist[] =>
  checklists.filter(({ perAsset, checklist }) => !perAsset && checklist.fields.length > 0);

export function groupProgress({ checklist: { fields } }: Pick<FieldChecklist, 'checklist'>) {
  return {
    answered: fields.filter(({ answer }) => answer).length,
    total: fields.length,
    requiredMissing: fields.filter(({ required, answer }) => required && !answer).length,
  };
}

export function missingText(titles: readonly string[]): string {
  if (titles.length === 0) return '';
  return titles.length === 1 ? `Manca: ${titles[0]}` : `Mancano ${titles.length}: ${titles.join(', ')}`;
}

type CardRules = Omit<WorkCard, 'action'> & { shown: boolean; action?: WorkCardAction | false };

export function detailCards(
  work: FieldWork,
  caps: WorkCapabilities,
  { customerLite = false }: { customerLite?: boolean } = {},
): DetailCards {
  const isTask = work.kind === 'TASK';
  // The cloud waits for nobody who may not complete them.
  const isToComplete = customerLite && caps.customerPromote;
  const progress = workLevelGroups(work).map(groupProgress);
  const required = workLevelGroups(work).flatMap(({ checklist }) => checklist.fields.filter((field) => field.required));
  const open = required.filter(({ answer }) => !answer);
  const hasOpenQuestion = open.length > 0;
  const waitsForPhotos = hasOpenQuestion && open.every(({ kind }) => kind === 'PHOTO');
  const states = new Set(assetStates(work).values());
  // Once a work is done its answers are the office's; but what keeps it from being closed can still be given.
  const mayAnswer = caps.report && (work.status !== 'done' || caps.priority || hasOpenQuestion);

  const rules: CardRules[] = [
    {
      id: 'customer',
      shown: !isTask,
      required: caps.status,
      filled: work.customerId !== null && !isToComplete,
      action: isToComplete && 'customer',
    },
    {
      id: 'contract',
      shown: !isTask && work.contractId !== null,
      required: false,
      filled: true,
      action: caps.contractWrite && 'web',
    },
    { id: 'where', shown: true, required: false, filled: work.address !== null },
    { id: 'todo', shown: true, required: false, filled: Boolean(work.instructions?.trim()) },
    {
      id: 'assets',
      shown: work.expectedAssets.length > 0,
      required: true,
      filled: [...states].every((state) => state === 'done'),
      action: 'assets',
    },
    {
      id: 'services',
      shown: !isTask,
      required: caps.lines,
      filled: work.lines.length > 0,
      action: caps.lines && 'services',
    },
    {
      id: 'checklists',
      shown: progress.length > 0,
      required: caps.report && required.length > 0,
      // What may be skipped holds nothing up.
      filled: required.length > 0 ? !hasOpenQuestion : progress.every(({ answered }) => answered > 0),
      action: mayAnswer && (waitsForPhotos ? 'photos' : 'checklists'),
    },
    {
      id: 'notes',
      shown: true,
      required: !isTask && caps.notes && work.checklists.length === 0,
      filled: work.notes.length > 0 || Boolean(work.performedWork?.trim()),
      action: caps.notes && 'notes',
    },
    {
      id: 'hours',
      shown: !isTask,
      required: caps.hours,
      filled: work.segments.length > 0,
      action: caps.hours && 'hours',
    },
    { id: 'people', shown: true, required: false, filled: work.assignedStaff.length > 0 },
    { id: 'photos', shown: true, required: false, filled: false, action: mayAnswer && 'photos' },
    {
      id: 'signature',
      shown: true,
      required: false,
      filled: Boolean(work.customerSignerName?.trim()),
      action: caps.report && 'signature',
    },
  ];

  const cards = rules
    .filter(({ shown }) => shown)
    .map(({ id, required, filled, action }) => ({ id, required, filled, action: actionOn(work, action) }));
  /** Where a card lacks only a part that its own page doesn't ask for. */
  const lacks: Partial<Record<WorkCardId, string | false>> = {
    customer: work.customerId !== null && TO_COMPLETE,
    assets: !states.has('unread') && !states.has('unanswered') && SIGNATURE,
    checklists: open.every(({ kind }) => kind === 'SIGNATURE') && SIGNATURE,
  };
  const missing = cards
    .filter((card) => card.required && !card.filled)
    .map(({ id }) => lacks[id] || DETAIL_CARD_LABEL[id]);
  const primary = missing.length > 0 ? 'compile' : 'done';
  return { cards, missing: [...new Set(missing)], primary: isOpenWork(work) && caps.status ? primary : null };
}

/** A canceled work takes nothing more from the site. */
function actionOn({ status }: FieldWork, action: CardRules['action']): WorkCardAction | null {
  if (!action) return null;
  return status === 'canceled' && action !== 'customer' && action !== 'web' ? null : action;
}
