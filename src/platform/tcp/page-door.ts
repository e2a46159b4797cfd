import { DOOR_PATH } from './door';

const KEPT = 'door-key';

/** The address that opens the till carries the door's key where no server sees it; later visits use the kept one. */
function readDoorKey(): string {
  const given = /^#door=([\w-]+)$/.exec(window.location.hash)?.[1];
  if (given) {
    localStorage.setItem(KEPT, given);
    history.replaceState(history.state, '', window.location.pathname + window.location.search);
  }
  return given ?? localStorage.getItem(KEPT) ?? '';
}

const address = new URL(DOOR_PATH, window.location.href);
address.protocol = address.protocol.replace('http', 'ws');

/** The door of the page that this runs in. */
export const PAGE_DOOR = { key: readDoorKey(), openLine: () => new WebSocket(address) };
