import type { CloudModule } from '../cloud-module';

export const ordersModule: CloudModule = {};
