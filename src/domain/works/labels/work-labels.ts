import { fullName, type Person } from '../../customers/full-name';
import { joined } from '../../joined';
import type { FieldWork } from '../field-work';

type TitledWork = Pick<FieldWork, 'title' | 'instructions'>;

interface TitleParts {
  title: string;
  description: string;
}

/** What a work is called wherever it stands in a list. */
export function workTitle(work: TitledWork & Pick<FieldWork, 'number'> & { kind: string }): string {
  const given = work.title?.trim() || splitInstructions(work.instructions).title;
  if (given) return given;
  const kind = work.kind === 'TASK' ? 'Mansione' : 'Intervento';
  return work.number === null ? kind : `${kind} n. ${work.number}`;
}

/** The first line says what is to be done, the others how. */
export function splitInstructions(text: string | null | undefined): TitleParts {
  const [title = '', ...lines] = (text ?? '').split('\n');
  return { title: title.trim(), description: lines.join('\n').trim() };
}

/** Both are empty for a work that nobody has described. */
export function workTitleParts({ title, instructions }: TitledWork): TitleParts {
  const given = title?.trim();
  return given ? { title: given, description: instructions?.trim() ?? '' } : splitInstructions(instructions);
}

interface Address {
  street?: string | null;
  houseNumber?: string | null;
  city?: string | null;
}

/** "Via Roma 12, Milano" */
export function addressLine(address: Address | null | undefined): string | null {
  if (!address) return null;
  const { street, houseNumber, city } = address;
  return joined(', ', joined(' ', street, houseNumber), city) || null;
}

export const staffNamesLabel = (staff: readonly Person[] | null | undefined): string | null =>
  joined(', ', ...(staff ?? []).map(fullName)) || null;

/** "Contratto n. 12 · Manutenzione" */
export function contractLabel(contract: { number: string | null; name: string | null } | null | undefined) {
  const [number, name] = [contract?.number?.trim(), contract?.name?.trim()];
  return (number ? joined(' · ', `Contratto n. ${number}`, name) : name) || null;
}
