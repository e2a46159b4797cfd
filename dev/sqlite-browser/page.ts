import { prepareSqlite } from '../../src/platform/sqlite/index';
import { openNativeDb } from '../../src/store/db/open';
Object.assign(globalThis, { till: { prepareSqlite, openNativeDb } });
