// Every control of the kit in every variant and state.
import { registerRootComponent } from 'expo';
import { Gallery } from './gallery';

registerRootComponent(Gallery);
