import { prepareSqlite } from '../../../src/platform/sqlite/index';
import { runDeviceChecks } from '../../../src/store/db/contract-checks';
import { openNativeDb } from '../../../src/store/db/open';

const database = { prepareSqlite, openNativeDb, runDeviceChecks };
export type PageDatabase = typeof database;

Object.assign(globalThis, { database });
