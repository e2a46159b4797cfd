export { nfc } from './index.node';
