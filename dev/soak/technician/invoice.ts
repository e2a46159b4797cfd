import type { Cloud } from '../../cloud/cloud';
import { lineView, secondsOf } from '../../cloud/works/on-site/quantities';
import { plannedOn } from './office';

/** What the office would bill otherwise than it was done: hours that nobody pays for, a service twice, or not at all. */
export const wrongOnInvoices = (cloud: Cloud): string[] =>
  [...cloud.state.works]
    // Nobody bills a work that was called off, and nobody can correct it either.
    .filter(({ status }) => status !== 'canceled')
    .flatMap(({ id }) => [...wrongHours(cloud, id), ...wrongServices(cloud, id)]);

function wrongHours({ state }: Cloud, workId: string): string[] {
  const labour = state.workLines
    .where('workId', workId)
    .map((line) => lineView(state, line))
    .filter(({ hourly }) => hourly);
  const worked = secondsOf(state.workSegments.where('workId', workId));
  const billed = labour.reduce((sum, { imputedSeconds }) => sum + imputedSeconds(), 0);
  return labour.length === 0 || worked === billed ? [] : [`${workId}: ${worked} s worked, ${billed} s billed`];
}

function wrongServices(cloud: Cloud, workId: string): string[] {
  const lines = cloud.state.workLines.where('workId', workId);
  return [...plannedOn(cloud, workId)].flatMap((service) => {
    const quantities = lines.filter(({ serviceId }) => serviceId === service).map(({ quantity }) => quantity);
    return quantities.length === 1
      ? []
      : [`${workId}: ${service} stands there ${quantities.length} times: ${quantities.join()}`];
  });
}
