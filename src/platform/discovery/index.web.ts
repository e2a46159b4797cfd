import { discoveryThroughDoor } from '../tcp/door';
import { PAGE_DOOR } from '../tcp/page-door';

export const lanDiscovery = discoveryThroughDoor(PAGE_DOOR);
