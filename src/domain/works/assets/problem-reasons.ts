/** What somebody can choose from when they report that an asset needs attention. */
export const GENERIC_REPORT_REASONS: readonly string[] = ['È rotto', 'Va pulito', 'Altro'];

/** What a technician can choose from when an asset is faulty. */
export const GENERIC_FAULT_REASONS: readonly string[] = ['È rotto', 'Manca un pezzo', 'È sporco', 'Altro'];
