/** By code unit: the same order on every device, whatever its language. */
export const compareText = (a: string, b: string) => (a < b ? -1 : Number(a > b));
