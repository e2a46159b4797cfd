/** The one way to write the number that the cloud gave an order: "12" and "—12" are both #12. */
export const displayNumberLabel = (number: string): string => number.replace(/^(—|(?=\d+$))/, '#');
