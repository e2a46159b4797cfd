import { onePerApp } from '../platform/app-memory';
import { Observed } from '../platform/observed';

/** What a handheld reaches: its mother till, only the cloud, or neither. On a till it stays "server". */
export type LinkState = 'mother' | 'server' | 'none';

export const HANDHELD_UNREACHABLE_NOTICE = 'Il palmare non riesce a comunicare con la cassa, stampa non riuscita';

const link = onePerApp(() => new Observed<LinkState>('server'));

export const currentLinkState = (): LinkState => link().get();

interface Reach {
  motherConnected: boolean;
  motherAccepting: boolean;
  serverOnline: boolean;
}

export function linkStateOf({ motherConnected, motherAccepting, serverOnline }: Reach): LinkState {
  if (motherConnected && motherAccepting) return 'mother';
  return serverOnline ? 'server' : 'none';
}

/** In a few words; the name is that of the mother till. */
export function linkStateLabel(state: LinkState, tillName: string): string {
  if (state === 'mother') return `Collegato a ${tillName}`;
  return state === 'server' ? 'Via internet' : 'Nessun collegamento';
}

export function setLinkState(state: LinkState): void {
  if (state !== currentLinkState()) link().set(state);
}

export function subscribeLinkState(listener: (state: LinkState) => void): () => void {
  const { subscribe, get } = link();
  return subscribe(() => listener(get()));
}
