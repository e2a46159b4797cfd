import type { HandsFree } from './hands-free';

export const handsFree: HandsFree | null = null;
