import { GraphqlRequestError } from '../../../api/graphql-executor';

/** Reads the rule that was broken, where it is one that this version knows how to settle. */
const ruleReader =
  <Rule extends string>(code: string, rules: readonly Rule[]) =>
  (error: unknown): Rule | null => {
    if (!(error instanceof GraphqlRequestError) || error.code !== code) return null;
    return rules.find((rule) => rule === error.extensions?.rule) ?? null;
  };

const RECEIPTS = 'RECEIPT_PRINT_VALIDATION_ERROR';

export const receiptUploadRefusalOf = ruleReader(RECEIPTS, [
  'receipt_not_requested',
  'receipt_not_printed_in_location',
  'receipt_fiscal_numbers_missing',
  'receipt_fiscal_numbers_conflict',
  'receipt_discarded',
]);

export const digitalCopyRefusalOf = ruleReader(RECEIPTS, [
  'digital_copy_source_invalid',
  'digital_copy_url_invalid',
  'digital_copy_content_type_invalid',
  'digital_copy_encoding_invalid',
  'digital_copy_too_large',
]);
