import type { CatalogPrinter } from '../../store/catalogue/records';

/** Of the usual 80 mm paper. */
export const DEFAULT_LINE_WIDTH = 48;

export const lineWidthOf = ({ lineWidth }: Pick<CatalogPrinter, 'lineWidth'>): number =>
  lineWidth !== null && lineWidth > 0 ? lineWidth : DEFAULT_LINE_WIDTH;
