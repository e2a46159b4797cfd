/** The names that the text of a work's invoice can be filled in with. */
export const WORK_INVOICE_PLACEHOLDERS = [
  'date',
  'workNumber',
  'customer',
  'companyName',
  'address',
  'instructions',
  'performedWork',
  'products',
  'product',
  'hours',
  'contract',
  'contractNumber',
  'contractStart',
  'contractEnd',
] as const;
