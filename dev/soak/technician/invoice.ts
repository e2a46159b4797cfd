import type { Cloud } from '../../cloud/cloud';
import { lineView, secondsOf } from '../../cloud/works/on-site/quantities';

/** The works whose labour the office would bill with other hours than those that were worked. */
export const unbilledHours = ({ state }: Cloud): string[] =>
  [...state.works].flatMap(({ id }) => {
    const labour = state.workLines
      .where('workId', id)
      .map((line) => lineView(state, line))
      .filter(({ hourly }) => hourly);
    const worked = secondsOf(state.workSegments.where('workId', id));
    const billed = labour.reduce((sum, { imputedSeconds }) => sum + imputedSeconds(), 0);
    return labour.length === 0 || worked === billed ? [] : [`${id}: ${worked} s worked, ${billed} s billed`];
  });
