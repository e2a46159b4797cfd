import { deviceFacts } from './index';

/** Sunmi's terminals have a printer built in, and do without Google's services. */
export const isSunmi = deviceFacts.manufacturer?.toLowerCase() === 'sunmi';
