/** Whether an option's name says that the dish comes without something. */
export const leavesOut = (optionName: string): boolean => /^senza\b/i.test(optionName.trim());
