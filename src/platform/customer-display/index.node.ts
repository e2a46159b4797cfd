import type { CustomerDisplay } from './customer-display';

export const customerDisplayDevice: CustomerDisplay = { start: () => {} };
