/*
 * Adds, removes and splits the service lines of a work. openForLines guards a work and openLine an
 * existing line, so one of them has to come before a change; addLine itself asks for no right.
 * Whether the contract's package pays for a line is settled when it is added and kept in its
 * included flag, until splitAtHourBank moves the excess to billing. The exported operations end
 * with changeWork and return a lineView.
 */
import { parseQuantity } from '../../../../src/domain/works/quantities';
import { fitsUomDecimals, uomQuantityDecimals } from '../../../../src/domain/works/units-of-measure';
import { type AtLocation } from '../../at-location';
import type { CloudContext } from '../../context';
import type { WorkLineRecord, WorkRecord, WorkServiceRecord } from '../records';
import { scopeOf } from '../rights';
import { changeWork, demandNotInvoiced, notFound, openWork, refuseWork, staffMemberOf, workAt } from '../work';
import { hourBankOverrun, imputedSeconds, lineView } from './quantities';

/**
 * A line of another work is refused as not found, just like an unknown id.
 */
export function lineAt({ state }: CloudContext, work: WorkRecord, id: string): WorkLineRecord {
  const line = state.workLines.get(id);
  if (line?.workId !== work.id) throw notFound('line');
  return line;
}

/** Lines are for jobs at customers', and only until the office has billed them. */
export function openForLines(context: CloudContext, locationId: string, workId: string): WorkRecord {
  // The kind is read before the right is asked for, so a task gets this refusal and not one about
  // rights.
  if (workAt(context, locationId, workId).kind === 'TASK') throw refuseWork('work_task_not_allowed');
  const { work } = openWork(context, locationId, workId, 'lines');
  demandNotInvoiced(work);
  return work;
}

function serviceAt({ state }: CloudContext, locationId: string, id: string): WorkServiceRecord {
  const services = state.workServices.where('locationId', locationId);
  // Tells a location with no services at all from one where just this service or its price is
  // missing.
  if (services.length === 0) throw refuseWork('work_channel_price_list_missing');
  const service = services.find((known) => known.id === id);
  // The loose comparison catches an unknown service and a null price alike; a price of zero is
  // accepted.
  if (service?.unitPriceCents == null) throw refuseWork('price_missing_in_price_list');
  return service;
}

interface NewLine {
  id?: string | null;
  workId: string;
  productId: string;
  quantityMode: WorkLineRecord['quantityMode'];
  quantity?: string | null;
}

/**
 * Gives the text to store, or null when the quantity is to be worked out from the segments later.
 */
function quantityOf({ quantityMode, quantity = null }: NewLine, { hourly, uom }: WorkServiceRecord): string | null {
  if (quantityMode === 'from_segments') {
    if (!hourly) throw refuseWork('from_segments_requires_hourly_service');
    if (quantity !== null) throw refuseWork('quantity_not_accepted_for_from_segments');
    return null;
  }
  if (quantity === null) throw refuseWork('manual_quantity_required');
  // The text must already be in the form that parseQuantity gives back; one that it would write
  // differently is refused and not corrected.
  if (parseQuantity(quantity) !== quantity) throw refuseWork('invalid_quantity');
  if (!fitsUomDecimals(quantity, uom)) {
    throw refuseWork('invalid_quantity', { maxDecimals: uomQuantityDecimals(uom) });
  }
  return quantity;
}

/** A contract with a package of hours pays for work by the hour. */
export function addLine(context: CloudContext, work: WorkRecord, input: Omit<NewLine, 'workId'>): WorkLineRecord {
  const { state, clock } = context;
  const service = serviceAt(context, work.locationId, input.productId);
  const quantity = quantityOf({ ...input, workId: work.id }, service);
  const id = input.id ?? clock.newId();
  if (state.workLines.get(id)) throw refuseWork('work_line_id_taken');
  // The test is for null and not for zero: a package of 0 hours still marks the line as included,
  // and splitAtHourBank then finds no hours left and bills it whole.
  const included = service.hourly && (state.contracts.get(work.contractId)?.hours ?? null) !== null;
  const { quantityMode } = input;
  return state.workLines.put({
    id,
    workId: work.id,
    serviceId: service.id,
    quantityMode,
    quantity,
    included,
    splitFromId: null,
  });
}

export function addWorkProduct({ locationId, input }: AtLocation & { input: NewLine }, context: CloudContext) {
  const work = openForLines(context, locationId, input.workId);
  const line = addLine(context, work, input);
  changeWork(context, work);
  return lineView(context.state, line);
}

interface OfLine extends AtLocation {
  id: string;
}

/**
 * Resolves a line by its id alone, through the work it belongs to. With the scope own the caller
 * must be assigned to that work, so a caller without a staff record is refused. The checks of
 * openForLines follow.
 */
export function openLine(context: CloudContext, { locationId, id }: OfLine) {
  const line = context.state.workLines.get(id);
  if (!line) throw notFound('line');
  const known = workAt(context, locationId, line.workId);
  const isOwn = scopeOf(context, locationId, known.kind, 'lines') === 'own';
  const staffId = staffMemberOf(context, locationId)?.id;
  if (isOwn && !(staffId && known.assignedStaffIds.includes(staffId))) throw refuseWork('work_line_not_mine');
  return { line, work: openForLines(context, locationId, line.workId) };
}

export function removeWorkProduct(of: OfLine, context: CloudContext) {
  const { line, work } = openLine(context, of);
  // Segments point to their line by id, so a line with hours on it cannot go before they do.
  if (imputedSeconds(context.state, line) > 0) throw refuseWork('line_has_imputed_segments');
  context.state.workLines.delete(line.id);
  changeWork(context, work);
  // Built from the line read earlier, as the state no longer holds it.
  return lineView(context.state, line);
}

/** The hours that the contract's package no longer pays for go to a line of their own, or the whole line is billed. */
export function splitAtHourBank(of: OfLine, context: CloudContext) {
  const { state, clock } = context;
  const { line, work } = openLine(context, of);
  const overrun = hourBankOverrun(state, line, work);
  if (!overrun) throw refuseWork('work_line_not_over_hour_bank');
  // With nothing left in the package there is no part to keep, so the line itself becomes billed
  // and no second one is made.
  if (Number(overrun.availableHours) === 0) {
    state.workLines.put({ ...line, included: false });
  } else {
    const quantity = overrun.billableHours;
    // Takes over the line's service under a new id. A line of 5 hours with 3 left in the package
    // gives a billed line of 2.00 that points back to it.
    const billed = { ...line, id: clock.newId(), quantity, included: false, splitFromId: line.id };
    state.workLines.put({ ...billed, quantityMode: 'manual' });
    // A manual line is cut to the 3.00 that remain. One counted from segments stays untouched,
    // because its quantity is worked out as the imputed hours less those split off: 5 less 2.
    if (line.quantityMode === 'manual') state.workLines.put({ ...line, quantity: overrun.availableHours });
  }
  changeWork(context, work);
  // Read again, since the line may have been replaced above.
  return lineView(state, state.workLines.get(line.id)!);
}
