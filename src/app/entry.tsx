import { registerRootComponent } from 'expo';
import { AppRegistry } from 'react-native';
import { CustomerDisplayScreen } from '../display/screen/customer-display-screen';
import { CUSTOMER_DISPLAY_COMPONENT } from '../platform/customer-display/customer-display';
import { prepareSqlite } from '../platform/sqlite/index';
import { App } from './root/app';

// It goes on while the rest of the code comes up. Whoever opens the database hears of a failure.
prepareSqlite().catch(() => {});
AppRegistry.registerComponent(CUSTOMER_DISPLAY_COMPONENT, () => CustomerDisplayScreen);
registerRootComponent(App);
