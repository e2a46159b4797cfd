/** Whether an option's name says that the dish comes without something. */
export const leavesOut = (optionName: string): boolean => /^senza\b/i.test(optionName.trim());

/** "Senza mozzarella", also of an option that only names the ingredient: a guest may be allergic to it. */
export const leftOutName = (name: string): string =>
  leavesOut(name) ? name : `Senza ${name.charAt(0).toLowerCase()}${name.slice(1)}`;
