export interface PortionUse {
  packsOpened: number;
  openPortionsLeft: number;
}

/** Takes portions from the open pack first, and opens as many as the rest needs. */
export function consumePortions(openPortions: number | null, portions: number, portionsPerPack: number): PortionUse {
  if (!Number.isSafeInteger(portions) || portions < 0) throw new RangeError('portions must be an integer >= 0');
  if (!Number.isSafeInteger(portionsPerPack) || portionsPerPack <= 0) {
    throw new RangeError('portionsPerPack must be an integer > 0');
  }
  const missing = portions - (openPortions ?? 0);
  const packsOpened = missing > 0 ? Math.ceil(missing / portionsPerPack) : 0;
  return { packsOpened, openPortionsLeft: packsOpened * portionsPerPack - missing };
}
