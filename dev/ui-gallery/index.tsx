// Every control of the kit in every variant and state. To look at it while changing it:
// cd dev/ui-gallery && EXPO_NO_TYPESCRIPT_SETUP=1 ../../node_modules/.bin/expo start --port 8090
import { registerRootComponent } from 'expo';
import { Gallery } from './gallery';

registerRootComponent(Gallery);
