import type { CloudState } from '../state';

export const timeZoneAt = (state: CloudState, locationId: string) =>
  state.locations.get(locationId)!.timeZone ?? 'Europe/Rome';
