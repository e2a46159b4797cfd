import { subscribeFieldWork } from '../store/field-work-changes';

// Counted from the start of the app: a page misses no change between its drawing and its first listening.
let total = 0;
let ofAnyWork = 0;
const ofWork = new Map<string, number>();

subscribeFieldWork((workId) => {
  total += 1;
  if (workId === null) ofAnyWork += 1;
  else ofWork.set(workId, (ofWork.get(workId) ?? 0) + 1);
});

/** How often the copy of a work may have changed on this device; null counts the changes of all works. */
export const changeCount = (workId: string | null): number =>
  workId === null ? total : ofAnyWork + (ofWork.get(workId) ?? 0);
