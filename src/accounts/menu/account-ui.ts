import { useSyncExternalStore } from 'react';

/** The account page or menu that lies over the app. */
export type AccountUiState =
  | { kind: 'none' | 'menu' | 'switch' | 'manage' }
  | {
      kind: 'login';
      email?: string;
      /** Asks for a new PIN after the sign-in. */
      newPin?: boolean;
      /** False when whoever is at work stays at work. */
      activate?: boolean;
    };

const CLOSED: AccountUiState = { kind: 'none' };

let state: AccountUiState = CLOSED;
const watchers = new Set<() => void>();

export function openAccountUi(next: AccountUiState): void {
  state = next;
  for (const watcher of watchers) watcher();
}

export const closeAccountUi = (): void => openAccountUi(CLOSED);

function subscribe(watcher: () => void): () => void {
  watchers.add(watcher);
  return () => void watchers.delete(watcher);
}

const current = () => state;

export const useAccountUi = (): AccountUiState => useSyncExternalStore(subscribe, current, current);
