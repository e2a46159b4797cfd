import type { CustomSerial } from './custom-serial';

export const customSerial: CustomSerial | null = null;
