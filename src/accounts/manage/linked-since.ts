import { houseDay } from '../../domain/time/house-zone';
import { fullDayLabel } from '../../domain/works/labels/day-labels';

/** "5 marzo" */
export const linkedSince = (addedAt: string): string => fullDayLabel(houseDay(new Date(addedAt)));
