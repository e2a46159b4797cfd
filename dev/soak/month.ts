import { simulateService, type ServicePlan, type SimulatedService } from './day';
import { joinWithHandheld } from './handhelds/bring-handheld';
import type { Joins } from './roaming';
import { joinOnTheRoad } from './technician/bring-technician';
import { ALL_TROUBLES } from './troubles/troubles';

const WITH_DEVICES_OF_THEIR_OWN: readonly Joins[] = [
  joinWithHandheld('palmare-luca', 'luca'),
  joinWithHandheld('palmare-elisa', 'elisa'),
  joinOnTheRoad('bruno', ['dip-anna']),
  joinOnTheRoad('anna', ['dip-bruno']),
];

/** A month in the same house, with everybody who works there. */
export const simulateMonth = (seed: number, plan: ServicePlan = {}): Promise<SimulatedService> =>
  simulateService(seed, { evenings: 30, hours: 1, joins: WITH_DEVICES_OF_THEIR_OWN, troubles: ALL_TROUBLES, ...plan });
