import { DOOR_PATH, tcpThroughDoor } from './door';

const KEPT = 'door-key';

/** The address that opens the till carries the door's key where no server sees it; later visits use the kept one. */
function doorKey(): string {
  const given = /^#door=([\w-]+)$/.exec(window.location.hash)?.[1];
  if (given) {
    localStorage.setItem(KEPT, given);
    history.replaceState(history.state, '', window.location.pathname + window.location.search);
  }
  return given ?? localStorage.getItem(KEPT) ?? '';
}

const door = new URL(DOOR_PATH, window.location.href);
door.protocol = door.protocol.replace('http', 'ws');

export const openTcp = tcpThroughDoor(doorKey(), () => new WebSocket(door));
