export { noBluetooth as bluetooth } from './no-bluetooth';
