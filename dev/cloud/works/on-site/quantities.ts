/*
 * Works out the hours, the package cover and the money of a work's lines, and stores none of it.
 * The local quantityOf is the base: it reads a manual quantity or derives one from the segments,
 * and packageHours, centsOf and the views build on it. An included line costs nothing and draws on
 * the contract's package instead, where hourBankOverrun compares it with what the other lines
 * leave. Results follow the state, so they change as soon as segments or lines do.
 */
import type { CloudState } from '../../state';
import type { SegmentRecord, WorkLineRecord, WorkRecord } from '../records';

const HOUR_SECONDS = 3600;

/**
 * Each segment is rounded to whole seconds before it is added.
 */
export const secondsOf = (segments: readonly Pick<SegmentRecord, 'endAt' | 'startAt'>[]) =>
  segments.reduce((sum, { startAt, endAt }) => sum + Math.round((Date.parse(endAt) - Date.parse(startAt)) / 1000), 0);

/** As quantities travel: decimal text, here with two decimals. */
const written = (quantity: number) => quantity.toFixed(2);
/**
 * Keeps two decimals and drops the noise of floating point: 0.1 + 0.2 becomes 0.3.
 */
const rounded = (quantity: number) => Math.round(quantity * 100) / 100;

/**
 * Segments of the work that name no line, or another one, do not count.
 */
export const imputedSeconds = (state: CloudState, { id, workId }: WorkLineRecord) =>
  secondsOf(state.workSegments.where('workId', workId).filter(({ workProductId }) => workProductId === id));

/**
 * The hours that splitAtHourBank has moved from this line to billed lines of their own.
 */
const splitOff = (state: CloudState, { id, workId }: WorkLineRecord) =>
  state.workLines
    .where('workId', workId)
    .filter(({ splitFromId }) => splitFromId === id)
    .reduce((sum, { quantity }) => sum + Number(quantity), 0);

function quantityOf(state: CloudState, line: WorkLineRecord): number {
  if (line.quantityMode === 'manual') return Number(line.quantity);
  // 5400 seconds with 0.5 hours split off give 1.5 less 0.5, so 1. It falls below zero if segments
  // are removed after a split, and lineView shows zero then.
  return rounded(imputedSeconds(state, line) / HOUR_SECONDS - splitOff(state, line));
}

/**
 * What the line draws from the package: nothing if it is billed or its service is not hourly.
 */
const packageHours = (state: CloudState, line: WorkLineRecord) =>
  line.included && state.workServices.get(line.serviceId)!.hourly ? quantityOf(state, line) : 0;

/**
 * Null means that there is no package and so no limit, which is not the same as zero hours left.
 */
function hoursLeftFor(state: CloudState, line: WorkLineRecord, { contractId }: WorkRecord): number | null {
  const hours = state.contracts.get(contractId)?.hours ?? null;
  if (hours === null) return null;
  // The package is shared by the works of the contract, so their lines count too; canceled works
  // give their hours back.
  const others = state.works
    .where('contractId', contractId)
    .filter(({ status }) => status !== 'canceled')
    .flatMap(({ id }) => state.workLines.where('workId', id))
    .filter(({ id }) => id !== line.id);
  // A package of 10 with 7 used elsewhere leaves 3, and with 12 used it leaves 0, not less.
  return Math.max(0, rounded(hours - others.reduce((sum, other) => sum + packageHours(state, other), 0)));
}

/** The hours of a line that its contract's package no longer pays for. */
export function hourBankOverrun(state: CloudState, line: WorkLineRecord, work: WorkRecord) {
  const hours = packageHours(state, line);
  const left = hours > 0 ? hoursLeftFor(state, line, work) : null;
  // Using up exactly what is left is no overrun. Two lines of 6 hours on a package of 10 each have
  // 4 left and run over by 2; once one is split to 4, the other has 6 left and fits.
  if (left === null || hours <= left) return null;
  return { availableHours: written(left), billableHours: written(hours - left) };
}

/**
 * Null says that the contract has no package; zero says that there is one and this work draws
 * nothing from it.
 */
export function coveredHours(state: CloudState, work: WorkRecord): number | null {
  if ((state.contracts.get(work.contractId)?.hours ?? null) === null) return null;
  return state.workLines.where('workId', work.id).reduce((sum, line) => sum + packageHours(state, line), 0);
}

/**
 * Rounded per line: 1.5 hours at 4550 cents are 6825. A missing price counts as zero.
 */
const centsOf = (state: CloudState, line: WorkLineRecord) =>
  line.included
    ? 0
    : Math.round(quantityOf(state, line) * (state.workServices.get(line.serviceId)!.unitPriceCents ?? 0));

export function lineView(state: CloudState, line: WorkLineRecord) {
  const { name, uom, hourly, unitPriceCents, vatRate } = state.workServices.get(line.serviceId)!;
  const work = state.works.get(line.workId)!;
  // Assets are matched by service and not by line, so two lines of the same service show the same
  // assets.
  const scanned = work.assets.filter((asset) => asset.scanned && asset.serviceId === line.serviceId);
  return {
    ...line,
    name,
    uom,
    hourly,
    unitPriceCents,
    vatRate,
    productId: line.serviceId,
    contractLineId: null,
    billing: line.included ? 'included' : 'to_invoice',
    // These fields are functions, so they are worked out from the state when called and not when
    // the view is made. A manual quantity goes out exactly as it was stored.
    resolvedQuantity: () =>
      line.quantityMode === 'manual' ? line.quantity : written(Math.max(0, quantityOf(state, line))),
    imputedSeconds: () => imputedSeconds(state, line),
    amountCents: () => centsOf(state, line),
    hourBankOverrun: () => hourBankOverrun(state, line, work),
    assetIds: scanned.map(({ assetId }) => assetId),
  };
}

/** VAT is counted on the sum of each rate, as an invoice does it. */
export function amountOf(state: CloudState, workId: string) {
  const netByRate = new Map<number, number>();
  for (const line of state.workLines.where('workId', workId)) {
    const { vatRate } = state.workServices.get(line.serviceId)!;
    // Included lines add zero but still bring their rate into the list.
    netByRate.set(vatRate, (netByRate.get(vatRate) ?? 0) + centsOf(state, line));
  }
  const byVatRate = [...netByRate].map(([vatRate, netCents]) => {
    // Two lines of 33 cents at 22 percent make 66 and a VAT of 14.52, rounded to 15; rounded line
    // by line it would be 7 twice, so 14.
    const vatCents = Math.round((netCents * vatRate) / 100);
    return { vatRate, netCents, vatCents, grossCents: netCents + vatCents };
  });
  const sum = (part: 'grossCents' | 'netCents' | 'vatCents') =>
    byVatRate.reduce((total, rate) => total + rate[part], 0);
  return {
    netCents: sum('netCents'),
    vatCents: sum('vatCents'),
    grossCents: sum('grossCents'),
    isOverridden: false,
    byVatRate,
  };
}
