import { registerRootComponent } from 'expo';
import { AppRegistry } from 'react-native';
import { CustomerDisplayScreen } from '../display/screen/customer-display-screen';
import { CUSTOMER_DISPLAY_COMPONENT } from '../platform/customer-display/customer-display';
import { App } from './root/app';

AppRegistry.registerComponent(CUSTOMER_DISPLAY_COMPONENT, () => CustomerDisplayScreen);
registerRootComponent(App);
