/** As much as a menu tile shows. */
export const INTERNAL_NAME_MAX = 15;

/** A product without a short name of its own goes by its full name. */
export const initialAutoInternalName = (internalName: string | null | undefined) => !internalName?.trim();

export const internalNameToSave = (auto: boolean, text: string) => (auto ? null : text.trim() || null);
