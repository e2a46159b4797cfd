import { applyActivePermissions } from '../../accounts/access/active-permissions';
import type { BusinessAccess } from '../../accounts/access/business-access';
import { tillUsableAt } from '../../accounts/access/till-access';
import { TILL_CATALOG_DEPS } from '../../accounts/access/till-catalog-deps';
import { canUseWork } from '../../accounts/access/work-menu';
import { activeAccount } from '../../accounts/session/linked-accounts/till-accounts';
import { LocationsDocument } from '../../api/operations/tills/identity';
import type { PermissionKey } from '../../domain/permission-keys';
import { log } from '../../platform/log';
import { messageOf } from '../../store/catalogue/sync-result';
import { onceDiskIsWell } from '../../store/db/once-disk-is-well';
import { prepareNoTill, syncNoTillAccess, type NoTillAccess } from '../../store/identity/no-till-access';
import { readPermissions } from '../../store/permissions/active-permissions';
import { asLocationId, asUserId } from '../../store/permissions/ids';
import { Observed } from '../../platform/observed';
import type { LocalStack } from '../root/local-stack';
import { rememberedPlaces } from './remembered-places';
import { waitingOnce } from './waiting-once';

export interface Place {
  id: string;
  name: string;
}

export interface EntryState {
  step: 'loading' | 'choice' | 'locationsUnread' | 'profileUnread' | 'notStored' | 'inside';
  locations: readonly Place[];
  /** Where the user works, or is about to. */
  location: Place | null;
}

export interface EntryOptions {
  stack: LocalStack;
  access: BusinessAccess;
  /** Chosen before: whoever chose it wants no till there, though they may be allowed one. */
  initialLocationId: string | null;
  /** The cloud couldn't be asked a moment ago: what the device knows has to do for now. */
  fromMemory: boolean;
  onTillUsable: () => void;
}

/** Without the network, what was allowed before still is. */
const renewPermissions: typeof prepareNoTill = (...who) => syncNoTillAccess(...who, { keepOnOffline: true });

/** The pages of everything else need the network anyway. */
const hasWork = (permissions: readonly PermissionKey[]) => canUseWork({ permissions, knownKeys: null });

/** The way of somebody without a till to a location and to what they may do there. */
export class NoTillEntry {
  private readonly options: EntryOptions;
  readonly shown = new Observed<EntryState>({ step: 'loading', locations: [], location: null });
  /** Replaced by each new attempt: what an older one hears no longer counts. */
  private attempt: object | null = null;
  private fromMemory: boolean;

  constructor(options: EntryOptions) {
    this.options = options;
    this.fromMemory = options.fromMemory;
  }

  readonly stop = (): void => void (this.attempt = null);

  readonly start = (): Promise<void> => this.untilTold(this.findPlace());

  readonly enter = (location: Place): Promise<void> => this.untilTold(this.goIn(location));

  /** A disk that takes nothing leaves nobody waiting: they are told, and try again. */
  private async untilTold(way: Promise<void>): Promise<void> {
    try {
      await way;
    } catch (error) {
      log.error('ingresso senza cassa non riuscito', error);
      if (this.shown.get().step === 'loading') this.shown.patch({ step: 'notStored' });
    }
  }

  private async findPlace(): Promise<void> {
    const { access, initialLocationId } = this.options;
    const isCurrent = this.begin({ location: null });
    if (access.businessId === null) return this.shown.patch({ step: 'choice' });
    const locations = await this.placesOf(access.businessId);
    if (!isCurrent()) return;
    if (!locations) return this.shown.patch({ step: 'locationsUnread' });
    this.shown.patch({ locations });
    const chosen = locations.find(({ id }) => id === initialLocationId) ?? (locations.length === 1 && locations[0]);
    if (chosen) await this.goIn(chosen);
    else this.shown.patch({ step: 'choice' });
  }

  /** Null when neither the cloud nor the device can tell. */
  private async placesOf(businessId: string): Promise<readonly Place[] | null> {
    const known = rememberedPlaces(this.options.stack.db).filter(({ permissions }) => hasWork(permissions));
    if (this.fromMemory && known.length > 0) return known;
    try {
      return (await waitingOnce(TILL_CATALOG_DEPS).execute(LocationsDocument, { businessId })).locations;
    } catch (error) {
      log.warn('sedi non lette', messageOf(error));
      this.fromMemory = known.length > 0;
      return this.fromMemory ? known : null;
    }
  }

  /** Back to the choice, for whoever finds nothing to do where they are. */
  readonly choose = (): void => void this.begin({ step: 'choice', location: null });

  private async goIn(location: Place): Promise<void> {
    const { stack, access, initialLocationId, onTillUsable } = this.options;
    const isCurrent = this.begin({ location });
    if (this.fromMemory && this.recall(location)) {
      this.shown.patch({ step: 'inside' });
      return this.renew();
    }
    const answer = await this.ask(prepareNoTill, location);
    const isIn = answer !== 'offline' || this.recall(location);
    if (!isCurrent()) return;
    const wantsTill = answer === 'ok' && initialLocationId === null;
    if (wantsTill && tillUsableAt(access.access, readPermissions(stack.db, location.id))) return onTillUsable();
    this.shown.patch({ step: isIn ? 'inside' : 'profileUnread' });
  }

  /**
   * Goes by what was allowed before; false when no works are among it. A question without an answer takes the rights away,
   * and the till that this device may be as well couldn't sell without them.
   */
  private recall({ id }: Place): boolean {
    const { db } = this.options.stack;
    const userId = activeAccount()?.userId;
    if (userId) applyActivePermissions(db, userId, asLocationId(id), null);
    return hasWork(readPermissions(db, id));
  }

  /** Back in the app, somebody may be allowed more than when they left it, or less. */
  readonly renew = async (): Promise<void> => {
    const { step, location } = this.shown.get();
    if (!location || step === 'loading') return;
    const answer = await onceDiskIsWell(() => this.ask(renewPermissions, location));
    if (answer === 'offline' || this.shown.get().location !== location) return;
    this.shown.patch({ step: 'inside' });
  };

  private async ask(how: typeof prepareNoTill, { id }: Place): Promise<NoTillAccess> {
    const { stack, access } = this.options;
    const userId = activeAccount()?.userId ?? asUserId('');
    const answer = await how(waitingOnce(TILL_CATALOG_DEPS), stack.db, access.businessId!, asLocationId(id), userId);
    stack.engine.noteServerReached(answer !== 'offline');
    return answer;
  }

  private begin(changes: Partial<EntryState>): () => boolean {
    const attempt = (this.attempt = {});
    this.shown.patch({ step: 'loading', ...changes });
    return () => this.attempt === attempt;
  }
}
