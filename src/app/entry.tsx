import { registerRootComponent } from 'expo';
import { AppRegistry } from 'react-native';
import { CustomerDisplayScreen } from '../display/screen/customer-display-screen';
import { CUSTOMER_DISPLAY_COMPONENT } from '../platform/customer-display/customer-display';
import { log } from '../platform/log';
import { prepareSqlite } from '../platform/sqlite/index';
import { outlive } from '../platform/uncaught-errors';
import { DiskError } from '../store/db/disk-error';
import { App } from './root/app';

outlive((error) => {
  const passes = error instanceof DiskError;
  if (passes) log.error('archivio: disco pieno o occupato, e nessuno se n’è occupato', error);
  return passes;
});
// It goes on while the rest of the code comes up. Whoever opens the database hears of a failure.
prepareSqlite().catch(() => {});
AppRegistry.registerComponent(CUSTOMER_DISPLAY_COMPONENT, () => CustomerDisplayScreen);
registerRootComponent(App);
