import type { CurrentFix } from './position';

export const currentFix: CurrentFix = async () => null;
