import type { CloudContext } from './context';

/** What nearly every call to the cloud names. */
export interface AtLocation {
  locationId: string;
}

export const businessOf = ({ state }: Pick<CloudContext, 'state'>, { locationId }: AtLocation): string =>
  state.locations.get(locationId)!.businessId;
