import { registerRootComponent } from 'expo';
import { App } from './root/app';

registerRootComponent(App);
