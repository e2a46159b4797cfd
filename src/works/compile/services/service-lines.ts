import { counted } from '../../../domain/counted';
import type { FieldLine, FieldWork } from '../../../domain/works/field-work';
import { quantityText, typedQuantity, uomDecimalsProblem } from '../../../domain/works/quantities';
import { uomSymbol } from '../../../domain/works/units-of-measure';
import type { FormProblem } from '../../../ui/kit/forms/form-problem';
import { doneAssetIds } from '../../data/assets/done-assets';
import { draftOf, type Edits } from '../edits';
import { isManualQuantityLine } from '../gestures/compile-gestures';
import { namedProblem } from '../named-problem';

/** The scans say how many: of a service for assets that nobody has read yet, too. */
const isCountedFromScans = ({ expectedAssets }: FieldWork, { id, assetIds }: FieldLine): boolean =>
  assetIds.length > 0 || expectedAssets.some(({ workProductId }) => workProductId === id);

/** Whose quantity is typed. */
export const isTypedLine = (work: FieldWork, line: FieldLine): boolean =>
  isManualQuantityLine(line) && !isCountedFromScans(work, line);

export function lineCaption(work: FieldWork, line: FieldLine): string | null {
  if (line.hourly) return 'A ore: dagli orari';
  if (isCountedFromScans(work, line)) {
    const done = doneAssetIds(work);
    const onLine = work.expectedAssets.filter(({ workProductId }) => workProductId === line.id);
    const count = Math.max(line.assetIds.length, onLine.filter(({ assetId }) => done.has(assetId)).length);
    return `Dalle scansioni: ${counted(count, 'bene', 'beni')}`;
  }
  if (!isManualQuantityLine(line)) return null;
  return line.uom ? `Quanti ${uomSymbol(line.uom)}?` : 'Quanti?';
}

/**
 * Whoever corrects a line in the office puts another one in its place. What was typed for the old one is meant for that: of the
 * same product, and not there when the step was `opened`.
 */
export const editsOf = (
  edits: Edits<string>,
  opened: readonly FieldLine[],
  lines: readonly FieldLine[],
): Edits<string> =>
  Object.fromEntries(
    Object.entries(edits).map(([id, edit]) => {
      const old = lines.some((line) => line.id === id) ? undefined : opened.find((line) => line.id === id);
      const isInPlace = (line: FieldLine) =>
        line.productId === old?.productId && !opened.some(({ id: known }) => known === line.id);
      return [(old && lines.find(isInPlace)?.id) ?? id, edit];
    }),
  );

/** Which quantity others have written while somebody was typing another. */
export function writtenMeanwhile(edits: Edits<string>, { id, quantity }: FieldLine): string | null {
  const stored = quantityText(quantity);
  const isChanged = Object.hasOwn(edits, id) && edits[id]!.from !== stored;
  return isChanged ? `Intanto qualcuno ha scritto ${stored}. Se vai avanti, vale la tua.` : null;
}

/** One that was there before is the office's, however many decimals it has. */
function quantityProblem(text: string, uom: string | null, isEdited: boolean): string | null {
  const quantity = typedQuantity(text, uom);
  if (quantity === null) return 'Scrivi una quantità maggiore di zero.';
  if (typeof quantity !== 'string') return 'Scegli quale quantità è.';
  return isEdited ? uomDecimalsProblem(quantity, uom) : null;
}

/** Why the quantities can't be saved. */
export function quantitiesProblem(lines: readonly FieldLine[], edits: Edits<string>): FormProblem | null {
  for (const { id, name, quantity, uom } of lines) {
    const problem = quantityProblem(draftOf(edits, id, quantityText(quantity)), uom, Object.hasOwn(edits, id));
    if (problem) return { text: namedProblem(name, problem), part: id };
  }
  return null;
}
