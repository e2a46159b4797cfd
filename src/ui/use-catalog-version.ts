import { useEffect, useReducer } from 'react';
import { subscribeCatalogVersion } from '../store/catalogue/catalogue-version';

/** Draws the caller again at every change of the catalogue, and tells how many there were. */
export function useCatalogVersion(): number {
  const [version, changed] = useReducer((before: number) => before + 1, 0);
  useEffect(() => subscribeCatalogVersion(changed), []);
  return version;
}
