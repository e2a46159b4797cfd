import { log } from '../../../platform/log';
import { steadyNow } from '../../../platform/steady-clock';
import type { UserId } from '../../../store/permissions/ids';
import { houseInstant } from '../../../store/server-clock';
import { Observed } from '../../../platform/observed';
import { errorName, type AuthClient } from '../auth-client';
import { TOKEN_KEYS, type SessionTokens, type TokenStorage } from '../token-storage';
import {
  NO_ACCOUNTS,
  NO_PIN,
  identityOf,
  parseAccounts,
  type AccountRecord,
  type AccountsState,
  type Identity,
  type Protection,
} from './account-record';
import { hashPin, isValidPin, newPinSalt, pinMatches } from './pin-hash';

const ACCOUNTS_KEY = 'till.accounts';
const ROOT_SLOT = '';
export const MAX_PIN_ATTEMPTS = 5;
/** How long a PIN rests after so many wrong ones, and after each further one. */
const PIN_RESTS_MS = [1, 5, 15, 30, 60].map((minutes) => minutes * 60_000);
const JUST_MS = 120_000;

/** A linked account as the screens see it: neither its PIN's hash nor where its tokens lie. */
export interface TillAccount extends Identity {
  protection: Protection;
  failedPins: number;
  passwordForced: boolean;
  roleName: string | null;
  addedAt: string;
  /** False once the user pool has refused the session: only a new sign-in helps. */
  hasSession: boolean;
  pinLength: number | null;
}

export interface AccountsSnapshot {
  accounts: readonly TillAccount[];
  active: TillAccount | null;
  locked: boolean;
  /** Somebody wanted to come in, and the device couldn't take down that the till is theirs. */
  isEntryLost: boolean;
  autoLockMinutes: number | null;
}

export const EMPTY_SNAPSHOT: AccountsSnapshot = {
  accounts: [],
  active: null,
  locked: false,
  isEntryLost: false,
  autoLockMinutes: null,
};

export interface AccountStoreOptions {
  /** Holds the account list and the tokens of the root slot. */
  storage: TokenStorage;
  /** A sign-in client over a slot's tokens, or over memory alone when the slot is null. */
  createClient(slot: string | null, onSessionRejected?: () => void): AuthClient;
  hasSignedCommands(userId: UserId): boolean;
  /** Whether the account may work where the till is open: what is queued without a signature leaves in its name. */
  mayWorkHere?(userId: UserId): boolean;
  /** Stores that the till is somebody else's, with all that they may do. It throws when that can't be written. */
  takeOver?(account: Identity, previousUserId: UserId | null): void;
  /** The user pool has refused the session of the account at work. */
  onActiveRejected?(userId: UserId): void;
}

export interface LinkOptions {
  /** Somebody who wasn't linked stays out of sight until `admit` or `removeAccount`. */
  onTrial?: boolean;
  /** The till stays with somebody else: nobody gets to work as the account without its PIN or password. */
  guarded?: boolean;
}

/** The staff accounts linked to this till, who of them is at work, and whether the till is locked. */
export class AccountStore {
  private readonly options: AccountStoreOptions;
  private readonly clients = new Map<string, AuthClient>();
  private readonly published = new Observed(EMPTY_SNAPSHOT);
  private state: AccountsState = NO_ACCOUNTS;
  private isEntryLost = false;
  /** On the clock that nobody can set. A restart has every rest begin anew. */
  private readonly startedMs = steadyNow();
  private readonly wrongPinMs = new Map<string, number>();
  private readonly signedInMs = new Map<string, number>();
  readonly subscribe = this.published.subscribe;
  readonly getSnapshot = this.published.get;

  constructor(options: AccountStoreOptions) {
    this.options = options;
  }

  hydrate(): void {
    const state = parseAccounts(this.options.storage.get(ACCOUNTS_KEY)) ?? this.adoptLegacySession();
    // A trial that was cut short has ended: the account goes like any that has left.
    this.state = { ...state, accounts: state.accounts.map((a) => (a.onTrial ? { ...a, onTrial: false } : a)) };
    this.publish();
  }

  addAccount(tokens: SessionTokens, { onTrial = false, guarded = false }: LinkOptions = {}): TillAccount {
    const identity = identityOf(tokens.idToken);
    if (!identity) throw new Error('id token senza sub');
    const { accounts } = this.state;
    const known = this.record(identity.userId);
    const isNew = known?.hidden !== false;
    const record: AccountRecord = {
      ...(known
        ? {
            ...known,
            ...(known.passwordForced && NO_PIN),
            email: identity.email,
            failedPins: 0,
            passwordForced: false,
          }
        : this.newRecord(
            identity,
            accounts.some((a) => a.slot === ROOT_SLOT) ? `acct.${identity.userId}.` : ROOT_SLOT,
          )),
      hidden: isNew && onTrial,
      onTrial: isNew && onTrial,
    };
    if (guarded && record.protection === 'none') record.protection = 'password';
    this.client(record.slot).adoptSession(tokens);
    this.signedInMs.set(record.userId, steadyNow());
    if (known) this.replace(record);
    else this.write({ accounts: [...accounts, record] });
    return this.publicOf(record);
  }

  async signInAccount(email: string, password: string, options?: LinkOptions): Promise<TillAccount> {
    return this.addAccount(await this.options.createClient(null).signIn(email, password), options);
  }

  /** Ends a trial well. */
  admit(userId: string): void {
    const record = this.record(userId);
    if (record?.onTrial) this.replace({ ...record, hidden: false, onTrial: false });
  }

  /** An account that still signs queued commands keeps its session, out of sight, until they are sent. */
  removeAccount(userId: string): void {
    const record = this.record(userId);
    if (!record) return;
    const signs = this.options.hasSignedCommands(record.userId);
    const accounts = signs
      ? this.state.accounts.map((a) => (a === record ? { ...a, hidden: true, onTrial: false, failedPins: 0 } : a))
      : this.state.accounts.filter((a) => a !== record);
    if (!signs) this.dropSession(record);

    if (this.state.active !== record.userId) return this.write({ accounts });
    const left = accounts.filter((a) => !a.hidden);
    const next = left.find((a) => this.letIn(a) === 'in');
    this.write({ accounts, active: next?.userId ?? null, locked: left.length > 0 || this.state.locked });
  }

  purgeHiddenSessions(): void {
    const done = this.state.accounts.filter((a) => a.hidden && !a.onTrial && !this.options.hasSignedCommands(a.userId));
    if (done.length === 0) return;
    for (const record of done) this.dropSession(record);
    this.write({ accounts: this.state.accounts.filter((a) => !done.includes(a)) });
  }

  forgetAll(): void {
    for (const record of this.state.accounts) this.dropSession(record);
    this.write({ accounts: [], active: null, locked: false });
  }

  setProtection(userId: string, protection: Protection, pin?: string): void {
    const record = this.visible(userId);
    if (!record) throw new Error('account non collegato');
    this.replace({
      ...record,
      protection,
      failedPins: 0,
      passwordForced: false,
      ...(protection === 'pin' ? newPin(pin) : NO_PIN),
    });
  }

  /** After too many wrong ones the PIN stays, for when nobody can check the password: it may be tried again after a rest. */
  verifyPin(userId: string, pin: string): 'ok' | 'wrong' | 'passwordRequired' {
    const record = this.visible(userId);
    if (!record || this.pinRestMs(userId) > 0) return 'passwordRequired';
    // Counted before it is checked: whoever pulls the plug in between has used the attempt up.
    const failedPins = record.failedPins + 1;
    const isLast = failedPins >= MAX_PIN_ATTEMPTS;
    this.replace({ ...record, failedPins, ...(isLast && { protection: 'password', passwordForced: true }) });
    if (record.pinHash && record.pinSalt && pinMatches(pin, record.pinSalt, record.pinHash)) {
      this.replace({ ...record, protection: 'pin', failedPins: 0, passwordForced: false });
      return 'ok';
    }
    this.wrongPinMs.set(userId, steadyNow());
    if (!isLast) return 'wrong';
    if (this.state.active === record.userId) this.lock();
    return 'passwordRequired';
  }

  /** How long the PIN of an account can't be tried. */
  pinRestMs(userId: string): number {
    const wrongTooOften = (this.visible(userId)?.failedPins ?? 0) - MAX_PIN_ATTEMPTS;
    if (wrongTooOften < 0) return 0;
    const restMs = PIN_RESTS_MS[Math.min(wrongTooOften, PIN_RESTS_MS.length - 1)]!;
    return Math.max(0, (this.wrongPinMs.get(userId) ?? this.startedMs) + restMs - steadyNow());
  }

  /** Whether the account's person has given their password just now. */
  hasJustSignedIn(userId: string): boolean {
    const at = this.signedInMs.get(userId);
    return at !== undefined && steadyNow() - at < JUST_MS;
  }

  async verifyPassword(userId: string, password: string): Promise<'ok' | 'wrong' | 'unavailable'> {
    const record = this.visible(userId);
    if (!record) return 'wrong';
    try {
      const tokens = await this.options.createClient(null).signIn(record.email, password);
      // The account may have been removed from the till while the pool was asked.
      if (identityOf(tokens.idToken)?.userId !== record.userId || !this.visible(userId)) return 'wrong';
      this.addAccount(tokens);
      return 'ok';
    } catch (error) {
      return ['NotAuthorizedException', 'UserNotFoundException'].includes(errorName(error)) ? 'wrong' : 'unavailable';
    }
  }

  setActive(userId: string): void {
    const record = this.visible(userId);
    if (!record) return;
    const entry = this.letIn(record);
    this.isEntryLost = entry === 'lost';
    this.write(entry === 'in' ? { active: record.userId, locked: false } : { locked: true });
  }

  /** A device that died while somebody took over may hold the rights of the other one. */
  confirmActive(): void {
    const { active, locked } = this.state;
    if (active !== null && !locked) this.setActive(active);
  }

  /** Nobody is at work before the device knows what they may do: until then it has the rights of the one before. */
  private letIn(record: AccountRecord): 'in' | 'barred' | 'lost' {
    const { mayWorkHere, takeOver } = this.options;
    try {
      if (mayWorkHere?.(record.userId) === false) return 'barred';
      takeOver?.(record, this.state.active);
      return 'in';
    } catch (error) {
      log.error('account: passaggio della cassa non salvato', error);
      return 'lost';
    }
  }

  lock(): void {
    if (!this.state.locked) this.write({ locked: true });
  }

  setAutoLockMinutes(autoLockMinutes: number | null): void {
    this.write({ autoLockMinutes });
  }

  updateProfile(userId: string, profile: { displayName: string | null; roleName: string | null }): void {
    const record = this.record(userId);
    if (!record) return;
    const displayName = profile.displayName ?? record.displayName;
    const { roleName } = profile;
    if (displayName !== record.displayName || roleName !== record.roleName) {
      this.replace({ ...record, displayName, roleName });
    }
  }

  /** The session of a linked account, hidden ones included: it may still have commands to sign. */
  sessionFor(userId: string): AuthClient | null {
    const record = this.record(userId);
    return record ? this.client(record.slot) : null;
  }

  /** A till that signed in when it could hold one person only keeps that person at the bare token keys. */
  private adoptLegacySession(): AccountsState {
    const idToken = this.options.storage.get(TOKEN_KEYS.id);
    const identity = idToken && this.client(ROOT_SLOT).hasStoredSession() ? identityOf(idToken) : null;
    if (!identity) return NO_ACCOUNTS;
    const state = { ...NO_ACCOUNTS, active: identity.userId, accounts: [this.newRecord(identity, ROOT_SLOT)] };
    this.options.storage.set(ACCOUNTS_KEY, JSON.stringify(state));
    return state;
  }

  private newRecord(identity: Identity, slot: string): AccountRecord {
    return {
      ...identity,
      ...NO_PIN,
      roleName: null,
      protection: 'none',
      failedPins: 0,
      slot,
      hidden: false,
      addedAt: houseInstant(),
    };
  }

  private record(userId: string): AccountRecord | undefined {
    return this.state.accounts.find((a) => a.userId === userId);
  }

  private visible(userId: string): AccountRecord | undefined {
    const record = this.record(userId);
    return record?.hidden ? undefined : record;
  }

  private client(slot: string): AuthClient {
    let client = this.clients.get(slot);
    if (!client) {
      client = this.options.createClient(slot, () => {
        const { active, accounts } = this.state;
        if (active && accounts.some((a) => a.slot === slot && a.userId === active)) {
          this.options.onActiveRejected?.(active);
        }
        this.publish();
      });
      this.clients.set(slot, client);
    }
    return client;
  }

  private dropSession({ slot }: AccountRecord): void {
    this.client(slot).retire();
    this.clients.delete(slot);
  }

  private replace(record: AccountRecord): void {
    this.write({ accounts: this.state.accounts.map((a) => (a.userId === record.userId ? record : a)) });
  }

  private write(change: Partial<AccountsState>): void {
    this.state = { ...this.state, ...change };
    this.options.storage.set(ACCOUNTS_KEY, JSON.stringify(this.state));
    this.publish();
  }

  private publicOf(record: AccountRecord): TillAccount {
    return {
      userId: record.userId,
      email: record.email,
      displayName: record.displayName,
      protection: record.protection,
      failedPins: record.failedPins,
      passwordForced: record.passwordForced === true,
      roleName: record.roleName,
      addedAt: record.addedAt,
      hasSession: this.client(record.slot).hasStoredSession(),
      pinLength: record.pinLength,
    };
  }

  private publish(): void {
    const { active, locked, autoLockMinutes } = this.state;
    const { isEntryLost } = this;
    const accounts = this.state.accounts.filter((a) => !a.hidden).map((a) => this.publicOf(a));
    this.published.set({
      accounts,
      active: accounts.find((a) => a.userId === active) ?? null,
      locked,
      isEntryLost,
      autoLockMinutes,
    });
  }
}

function newPin(pin: string | undefined) {
  if (!pin || !isValidPin(pin)) throw new Error('PIN di 4-6 cifre');
  const pinSalt = newPinSalt();
  return { pinHash: hashPin(pin, pinSalt), pinSalt, pinLength: pin.length };
}
