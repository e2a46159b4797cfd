/*
 * Keeps one account store in module state, so that screens and other code reach it through plain
 * functions. Commands go through `installed` and throw while there is no store; the hook and
 * `accountName` make do with an empty answer instead. `hasSignedCommands`, `mayWorkHere` and
 * `takeOver` fit the store's options of the same names and look up their current implementation on
 * each call, so a store can be built before the real ones are set.
 */
import { useSyncExternalStore } from 'react';
import type { UserId } from '../../../store/permissions/ids';
import type { AuthClient } from '../auth-client';
import type { SessionTokens } from '../token-storage';
import type { Identity, Protection } from './account-record';
import {
  EMPTY_SNAPSHOT,
  type AccountStore,
  type AccountsSnapshot,
  type LinkOptions,
  type TillAccount,
} from './account-store';

let store: AccountStore | null = null;
let signedCommandsProbe: (userId: UserId) => boolean = () => false;
let workplaceProbe: (userId: UserId) => boolean = () => true;
let handOver = (_account: Identity, _previousUserId: UserId | null): void => {};

function installed(): AccountStore {
  if (!store) throw new Error('account store non installato');
  return store;
}

/**
 * Belongs before the first component that uses `useTillAccounts`: `subscribe` never changes
 * identity, so React doesn't subscribe again when a store arrives later.
 */
export function installAccountStore(accountStore: AccountStore): void {
  store = accountStore;
}

/** The outbox knows who still signs queued commands; it opens later than the accounts are read. */
export function setSignedCommandsProbe(probe: (userId: UserId) => boolean): void {
  signedCommandsProbe = probe;
}

export const hasSignedCommands = (userId: UserId): boolean => signedCommandsProbe(userId);

/** Where the till is open, and who may work there, is known above. */
export function setWorkplaceProbe(probe: (userId: UserId) => boolean): void {
  workplaceProbe = probe;
}

export const mayWorkHere = (userId: UserId): boolean => workplaceProbe(userId);

/** How the till is handed over, as the app above knows it. It holds at once for whoever is at work. */
export function setHandOver(how: typeof handOver): void {
  // Set first, because `confirmActive` may call `takeOver` at once, which reads this variable.
  // With nobody active, or a locked till, nothing is handed over here.
  handOver = how;
  installed().confirmActive();
}

/**
 * The wrapper matters: exporting `handOver` itself would pin the initial function that does
 * nothing.
 */
export const takeOver: typeof handOver = (...whom) => handOver(...whom);

const subscribe = (listener: () => void) => store?.subscribe(listener) ?? (() => {});
/**
 * The fallback is a shared constant, since `useSyncExternalStore` compares snapshots by identity
 * and a fresh object each time would keep rendering.
 */
const snapshot = (): AccountsSnapshot => store?.getSnapshot() ?? EMPTY_SNAPSHOT;

export const useTillAccounts = (): AccountsSnapshot => useSyncExternalStore(subscribe, snapshot, snapshot);

export const listAccounts = (): readonly TillAccount[] => installed().getSnapshot().accounts;
/** What somebody linked to this device is called; null for who isn't. */
export const accountName = (userId: string | null): string | null =>
  store?.getSnapshot().accounts.find((account) => account.userId === userId)?.displayName ?? null;
export const autoLockMinutes = (): number | null => installed().getSnapshot().autoLockMinutes;
export const activeAccount = (): TillAccount | null => installed().getSnapshot().active;
export const addAccount = (tokens: SessionTokens): TillAccount => installed().addAccount(tokens);
export const signInAccount = async (email: string, password: string, options?: LinkOptions): Promise<TillAccount> =>
  installed().signInAccount(email, password, options);
export const admitAccount = (userId: string): void => installed().admit(userId);
export const removeAccount = (userId: string): void => installed().removeAccount(userId);
/**
 * Needs the real probe first: while it answers false, hidden accounts that aren't on trial count
 * as done and lose their sessions.
 */
export const purgeHiddenSessions = (): void => installed().purgeHiddenSessions();
export const forgetAllAccounts = (): void => installed().forgetAll();
export const setProtection = (userId: string, protection: Protection, pin?: string): void =>
  installed().setProtection(userId, protection, pin);
export const verifyPin = (userId: string, pin: string) => installed().verifyPin(userId, pin);
/**
 * Four wrong PINs give 0, the fifth starts a rest of 60,000 ms, the sixth 300,000; from the ninth
 * on it stays at an hour.
 */
export const pinRestMs = (userId: string): number => installed().pinRestMs(userId);
export const hasJustSignedIn = (userId: string): boolean => installed().hasJustSignedIn(userId);
export const verifyPassword = async (userId: string, password: string) => installed().verifyPassword(userId, password);
/**
 * Reports no failure: an account that is barred or can't be stored leaves the till locked, which
 * shows in the snapshot.
 */
export const setActiveAccount = (userId: string): void => installed().setActive(userId);
export const lockTill = (): void => installed().lock();
export const setAutoLockMinutes = (minutes: number | null): void => installed().setAutoLockMinutes(minutes);
export const updateAccountProfile = (
  userId: string,
  profile: { displayName: string | null; roleName: string | null },
): void => installed().updateProfile(userId, profile);
export const sessionFor = (userId: string): AuthClient | null => installed().sessionFor(userId);
