import { executeGraphql } from '../../../api/execute-graphql';
import { GraphqlRequestError } from '../../../api/graphql-executor';
import { PosTransferLocationHubDocument } from '../../../api/operations/orders/claims';
import { HUB_PRESENCE_HEARTBEAT_MS } from '../../../links/hub-presence';
import type { IotLink, TillDevices } from '../../../links/till-devices';
import { log } from '../../../platform/log';
import { iAmFiscalHub } from '../../../store/catalogue/readers/tills';
import type { LocalDb } from '../../../store/local-db';
import type { TillSession } from '../../../store/session/till-session';
import { Observed } from '../../../platform/observed';
import { claimTill } from '../claim/claim-till';
import { hubTransferAuth } from '../claim/hub-transfer-auth';
import { raiseObjection } from '../opened/objections';
import { becomeHub, currentHubName, noteHubMovedAway, syncCatalogQuietly } from './hub-changes';
import { noteHubMovedTo } from './hub-moved';
import { evaluateHubTransfer, isSilent, type HubTransferQuestion } from './silent-hub';

interface HubTransferState {
  question: HubTransferQuestion | null;
  /** The transfer is under way. */
  busy: boolean;
  error: string | null;
}

/** Watches the location's hub from a till that isn't it, and moves the hub here when it has fallen silent. */
export class HubTransfer {
  private readonly db: LocalDb;
  private readonly session: TillSession;
  private readonly devices: TillDevices;
  readonly shown = new Observed<HubTransferState>({ question: null, busy: false, error: null });
  private stopWatching: (() => void) | null = null;
  private declinedAt: number | null = null;
  private wasHub = false;

  constructor(db: LocalDb, session: TillSession, devices: TillDevices) {
    this.db = db;
    this.session = session;
    this.devices = devices;
  }

  private get question(): HubTransferQuestion | null {
    return this.shown.get().question;
  }

  /** Only a till that is connected, and isn't the hub, can tell that the hub is silent. */
  follow({ connectionState, role }: Pick<IotLink, 'connectionState' | 'role'>): void {
    const isConnected = !this.session.handheld && connectionState === 'connected';
    if (isConnected && role === 'terminal') this.watch();
    else this.stop();
    if (!isConnected || role === null) return;
    const { locationId, terminalId } = this.session;
    // A till that was off while the hub moved believes that it is the hub until it connects.
    const wasHub = this.wasHub || iAmFiscalHub(this.db, locationId, terminalId);
    if (role === 'terminal' && wasHub) void noteHubMovedAway(this.db, this.session);
    this.wasHub = role === 'hub';
  }

  stop(): void {
    this.stopWatching?.();
    this.stopWatching = null;
    if (this.question) this.shown.patch({ question: null, error: null });
  }

  private watch(): void {
    if (this.stopWatching) return;
    const timer = setInterval(this.look(), HUB_PRESENCE_HEARTBEAT_MS);
    const unsubscribe = this.devices.subscribeHubPresence(() => this.withdrawIfHeard());
    this.stopWatching = () => {
      clearInterval(timer);
      unsubscribe();
    };
  }

  /** One look at a time: the probes of a dead network take longer than the next one is away. */
  private look(): () => Promise<void> {
    let looking = false;
    return async () => {
      if (looking || this.question) return;
      looking = true;
      const watch = this.stopWatching;
      try {
        const question = await evaluateHubTransfer(this.db, this.session, this.declinedAt, this.devices);
        if (question && (await this.isOurs()) && watch === this.stopWatching)
          this.shown.patch({ question, error: null });
      } catch (error) {
        log.warn('hub: controllo dell’hub silenzioso non riuscito', error);
      } finally {
        looking = false;
      }
    };
  }

  /** Whoever has lost this till to another device hears that first: the hub would move to a till that isn't theirs. */
  private async isOurs(): Promise<boolean> {
    const { locationId, terminalId } = this.session;
    const claim = await claimTill(this.db, { locationId, terminalId, takeOver: false });
    if (claim.kind === 'in_use') raiseObjection(this.session, { kind: 'inUse', holder: claim.holder });
    return claim.kind === 'claimed';
  }

  private withdrawIfHeard(): void {
    const sample = this.devices.getHubPresenceSample();
    if (this.question && !(sample && isSilent(sample))) this.shown.patch({ question: null, error: null });
  }

  /** "Non ora": the same silence doesn't ask again. */
  readonly dismiss = (): void => {
    this.declinedAt = this.question?.presenceAt ?? null;
    this.shown.patch({ question: null, error: null });
  };

  readonly confirm = async (): Promise<void> => {
    const { question, busy } = this.shown.get();
    if (!question || busy) return;
    this.shown.patch({ busy: true, error: null });
    try {
      await this.transfer(question);
    } catch (error) {
      if (error instanceof GraphqlRequestError && error.extensions?.rule === 'hub_already_moved') {
        await this.settleMoved();
      } else {
        log.warn('hub: trasferimento non riuscito', error);
        this.shown.patch({ error: 'Trasferimento non riuscito: controlla la rete e riprova.' });
      }
    } finally {
      this.shown.patch({ busy: false });
    }
  };

  private async transfer({ hubTerminalId, roles }: HubTransferQuestion): Promise<void> {
    const { locationId, terminalId } = this.session;
    const signed = await hubTransferAuth(locationId);
    if (!signed) return;
    const input = { locationId, fromTerminalId: hubTerminalId, toTerminalId: terminalId, roles: [...roles] };
    await executeGraphql(PosTransferLocationHubDocument, { input }, signed);
    log.info('hub: trasferito su questa cassa', hubTerminalId, roles.join(','));
    this.shown.patch({ question: null });
    await becomeHub(this.db, this.session, this.devices);
  }

  /** Somebody else was faster, or it was this till: the answer to its first try may have been lost. */
  private async settleMoved(): Promise<void> {
    const { locationId, terminalId } = this.session;
    await syncCatalogQuietly(this.db, locationId);
    this.shown.patch({ question: null });
    const name = currentHubName(this.db, locationId, terminalId);
    if (name !== null) noteHubMovedTo(this.db, name);
    else await becomeHub(this.db, this.session, this.devices);
  }
}
