import { Observed } from '../../../platform/observed';

/** How many windows have closed since the start. What they leave behind comes up under the finger that has closed them. */
export const closedWindows = new Observed(0);

export const noteClosedWindow = (): void => closedWindows.set(closedWindows.get() + 1);
