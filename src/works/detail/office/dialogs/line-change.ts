/*
 * Turns what was typed as a quantity into the line to send, or into a problem to show. lineToAdd
 * serves a new line and lineInPlaceOf an existing one; both read the text with quantityOf and
 * finish in manualLine, which checks the decimals of the unit. Hourly lines skip all of that, as
 * nobody types their quantity.
 */
import type { AddWorkProductInput } from '../../../../api/operations/works/work-changes';
import type { WorkCatalogItem } from '../../../../api/operations/works/work-planning';
import type { RemoteLine } from '../../../../api/operations/works/works';
import { QuantityMode } from '../../../../api/schema-enums';
import { typedQuantity, uomDecimalsProblem } from '../../../../domain/works/quantities';
import { whichNumberText } from '../../../../domain/works/typed-number';

export type NewLine = Omit<AddWorkProductInput, 'workId'>;

type LineChange = { ok: true; line: NewLine | null } | { ok: false; problem: string };

const no = (problem: string): LineChange => ({ ok: false, problem });

const NO_QUANTITY = 'Inserisci una quantità maggiore di zero.';

/** A text that may stand for two numbers is a question, not a quantity. */
function quantityOf(typed: string, uom: string | null): { quantity: string } | { problem: string } {
  // Three outcomes: null is no usable quantity, a string is the quantity, and anything else holds
  // the readings between which the user must decide.
  const quantity = typedQuantity(typed, uom);
  if (quantity === null) return { problem: NO_QUANTITY };
  return typeof quantity === 'string'
    ? { quantity }
    : { problem: `${whichNumberText(typed, quantity)} Scrivilo senza il punto.` };
}

const manualLine = (productId: string, quantity: string, uom: string | null): LineChange => {
  const problem = uomDecimalsProblem(quantity, uom);
  return problem ? no(problem) : { ok: true, line: { productId, quantityMode: QuantityMode.Manual, quantity } };
};

/** Of an hourly service the quantity is counted from the hours that are recorded on it. */
export function lineToAdd(item: WorkCatalogItem | undefined, typed: string): LineChange {
  if (!item) return no('Scegli un articolo.');
  const { productId, hourly, uom } = item;
  // Comes before the text is read, so whatever stands in the quantity can't block an hourly
  // service.
  if (hourly) return { ok: true, line: { productId, quantityMode: QuantityMode.FromSegments } };
  const given = quantityOf(typed, uom);
  return 'problem' in given ? no(given.problem) : manualLine(productId, given.quantity, uom);
}

/** What takes the place of a line; null when nothing is to change. */
export function lineInPlaceOf(line: RemoteLine, typed: string): LineChange {
  if (line.hourly) return { ok: true, line: null };
  const given = quantityOf(typed, line.uom);
  if ('problem' in given) return no(given.problem);
  const { quantity } = given;
  // Compared as numbers, so "2" against "2.00" is no change. It comes before the check of the
  // product, so that a line without one can still be saved untouched. A line whose quantity is
  // null always counts as changed.
  if (line.quantity !== null && Number(quantity) === Number(line.quantity)) return { ok: true, line: null };
  if (line.productId === null) return no('Questa riga non si può correggere: toglila e aggiungila di nuovo.');
  return manualLine(line.productId, quantity, line.uom);
}
