import type { RemoteWork } from '../../../../api/operations/works/works';
import { addressLine, workTitle } from '../../../../domain/works/labels/work-labels';
import type { IconName } from '../../../../ui/kit/text/icon-glyphs';
import { personName, whenLines } from '../section-kit/section-texts';

interface FiveWCell {
  word: string;
  icon: IconName;
  text: string;
  captions: string[];
  /** Where the way can be shown to. */
  destination?: string | null;
}

interface FiveWFacts {
  work: RemoteWork;
  customerName: string | null;
  timeZone: string;
  isTask: boolean;
}

/** Who, what, when and where: a task is nowhere but here. */
export function fiveWCells(facts: FiveWFacts): FiveWCell[] {
  const { work, timeZone, isTask } = facts;
  const { day, range } = whenLines(work, timeZone);
  const destination = addressLine(work.address);
  const where: FiveWCell = {
    word: 'DOVE',
    icon: 'map-pin',
    text: destination ?? 'Nessun indirizzo',
    captions: [],
    destination,
  };
  return [
    { word: 'CHI', icon: 'user', ...whoIsIt(facts) },
    { word: 'COSA', icon: 'file-text', text: workTitle(work), captions: [] },
    { word: 'QUANDO', icon: 'calendar', text: day, captions: range ? [range] : [] },
    ...(isTask ? [] : [where]),
  ];
}

function whoIsIt({ work, customerName, isTask }: FiveWFacts): Pick<FiveWCell, 'text' | 'captions'> {
  const staff = work.assignedStaff.map(personName).filter(Boolean);
  const names = staff.join(', ');
  if (isTask) return { text: names || 'Nessuno assegnato', captions: [] };
  const contact = work.contacts.map(personName).find(Boolean);
  const captions = [
    ...(contact ? [`Contatto: ${contact}`] : []),
    ...(names ? [`${staff.length > 1 ? 'Tecnici' : 'Tecnico'}: ${names}`] : []),
  ];
  return { text: customerName ?? 'Nessun cliente', captions };
}
