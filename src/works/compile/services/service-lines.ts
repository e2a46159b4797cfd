import type { FieldLine, FieldWork } from '../../../domain/works/field-work';
import { quantityText, typedQuantity, uomDecimalsProblem } from '../../../domain/works/quantities';
import { uomSymbol } from '../../../domain/works/units-of-measure';
import { doneAssetIds } from '../../data/assets/done-assets';
import { draftOf } from '../edits';
import type { Edits } from '../edits';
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
    return `Dalle scansioni: ${count === 1 ? '1 bene' : `${count} beni`}`;
  }
  if (!isManualQuantityLine(line)) return null;
  return line.uom ? `Quanti ${uomSymbol(line.uom)}?` : 'Quanti?';
}

/** Why the quantities can't be saved. One that was there before is the office's, however many decimals it has. */
export function quantitiesProblem(lines: readonly FieldLine[], edits: Edits<string>): string | null {
  for (const { id, name, quantity: stored, uom } of lines) {
    const quantity = typedQuantity(draftOf(edits, id, quantityText(stored)), uom);
    if (quantity === null) return namedProblem(name, 'Scrivi una quantità maggiore di zero.');
    if (typeof quantity !== 'string') return namedProblem(name, 'Scegli quale quantità è.');
    const problem = Object.hasOwn(edits, id) ? uomDecimalsProblem(quantity, uom) : null;
    if (problem) return namedProblem(name, problem);
  }
  return null;
}
