/** A course divides the whole order, not one line of it. */
export const courseButtonDisabled = (selectedLines: number) => selectedLines === 1;

export const lineButtonDisabled = (selectedLines: number) => selectedLines !== 1;
