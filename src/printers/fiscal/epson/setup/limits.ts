export const VAT_GROUPS = 9;
export const DEPARTMENTS = 99;
export const HEADER_LINES = 16;
export const HEADER_WIDTH = 40;
export const DESCRIPTION_WIDTH = 20;
