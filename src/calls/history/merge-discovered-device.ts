import type { FoundDevice } from '../../platform/hands-free/hands-free';

/** A search may find a device again, by then with its name. Without news the list stays the same one. */
export function mergeDiscoveredDevice(list: readonly FoundDevice[], device: FoundDevice): readonly FoundDevice[] {
  const place = list.findIndex(({ address }) => address === device.address);
  const known = list[place];
  if (!known) return [...list, device];
  return known.name === device.name && known.bonded === device.bonded ? list : list.with(place, device);
}
