// Every control of the kit in every variant and state. To look at it while changing it:
// cd dev/ui-gallery && npx expo start --web --port 8090
import { registerRootComponent } from 'expo';
import { Gallery } from './gallery';

registerRootComponent(Gallery);
