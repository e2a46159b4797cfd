import { PAGE_DOOR } from '../tcp/page-door';
import { nfcThroughDoor } from './nfc-through-door';

export const nfc = nfcThroughDoor(PAGE_DOOR);
