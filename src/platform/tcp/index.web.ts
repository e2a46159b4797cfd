import { listenThroughDoor, tcpThroughDoor } from './door';
import { PAGE_DOOR } from './page-door';

export const openTcp = tcpThroughDoor(PAGE_DOOR);
export const listenTcp = listenThroughDoor(PAGE_DOOR);
