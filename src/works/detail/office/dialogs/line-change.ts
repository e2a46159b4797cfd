import type { AddWorkProductInput } from '../../../../api/operations/works/work-changes';
import type { WorkCatalogItem } from '../../../../api/operations/works/work-planning';
import type { RemoteLine } from '../../../../api/operations/works/works';
import { QuantityMode } from '../../../../api/schema-enums';
import { parseQuantity, uomDecimalsProblem } from '../../../../domain/works/quantities';

type NewLine = Omit<AddWorkProductInput, 'workId'>;

export type LineChange = { ok: true; line: NewLine | null } | { ok: false; problem: string };

const no = (problem: string): LineChange => ({ ok: false, problem });

const NO_QUANTITY = 'Inserisci una quantità maggiore di zero.';

const manualLine = (productId: string, quantity: string, uom: string | null): LineChange => {
  const problem = uomDecimalsProblem(quantity, uom);
  return problem ? no(problem) : { ok: true, line: { productId, quantityMode: QuantityMode.Manual, quantity } };
};

/** Of an hourly service the quantity is counted from the hours that are recorded on it. */
export function lineToAdd(item: WorkCatalogItem | undefined, typed: string): LineChange {
  if (!item) return no('Scegli un articolo.');
  const { productId, hourly, uom } = item;
  if (hourly) return { ok: true, line: { productId, quantityMode: QuantityMode.FromSegments } };
  const quantity = parseQuantity(typed);
  return quantity === null ? no(NO_QUANTITY) : manualLine(productId, quantity, uom);
}

/** What takes the place of a line; null when nothing is to change. */
export function lineInPlaceOf(line: RemoteLine, typed: string): LineChange {
  if (line.hourly) return { ok: true, line: null };
  const quantity = parseQuantity(typed);
  if (quantity === null) return no(NO_QUANTITY);
  if (line.quantity !== null && Number(quantity) === Number(line.quantity)) return { ok: true, line: null };
  if (line.productId === null) return no('Questa riga non si può correggere: toglila e aggiungila di nuovo.');
  return manualLine(line.productId, quantity, line.uom);
}
