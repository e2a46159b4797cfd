import { hearOfCharge } from '../../../card/cloud/charges-elsewhere';
import { publishCloudOutcome } from '../../../card/cloud/outcome-news';
import { terminalCommandTopic } from '../../../domain/commands/terminal-command-topics';
import { messageOf } from '../../../domain/message-of';
import { log } from '../../../platform/log';
import { isSubscribeDenied } from '../../../platform/mqtt/mqtt';
import type { FiscalNumbers } from '../../../print/ledger/ledger-moves';
import { RECEIPT_RECONCILE_INTERVAL_MS } from '../../../print/receipts/reconcile-receipts';
import type { HubEntry } from '../../../print/stack/hub-entry';
import { houseNow } from '../../../store/server-clock';
import { noteFormerHubHeard } from '../../../store/settings/former-hubs';
import { Observed } from '../../../platform/observed';
import type { createIot } from '../../iot/iot';
import type { IotSubscription, TopicHandler } from '../../iot/iot-hub-service';
import {
  hubTopics,
  terminalCardOutcomesTopic,
  terminalCatalogChangesTopic,
  terminalOrderTicketsTopic,
  terminalPaymentsTopic,
} from '../../iot/topics';
import { NO_HUB_TEXT } from '../../till-devices';
import { refused, type HubCommandOutcome } from '../commands/command-outcome';
import { handleHubCommand } from '../commands/handle-hub-command';
import type { HubCommand } from '../commands/hub-command';
import { withRole, type HubDeps } from '../hub-deps';
import { readHubRealtime } from '../status/hub-realtime';
import { publishHubStatus } from '../status/hub-status';
import { watchStandstill } from '../status/standstill';
import { startStatusHeartbeat } from '../status/status-heartbeat';
import { createCommandAnswers } from './answer-commands';
import { NOT_MOUNTED, NOTHING_SUBSCRIBED, type FollowedTopic, type HubServiceState } from './hub-service-state';
import { needsCheckPrefillOf, NO_PREFILL, type NeedsCheckPrefill } from './needs-check-prefill';
import { onOrderTicket, onPayment } from './take-print-jobs';

type Followed = [topic: string, hear: TopicHandler, field?: FollowedTopic];

export type HubService = ReturnType<typeof createHubService>;

/** Brings the cloud's print jobs and commands to the print stack of this till, hub or not. */
export function createHubService({ service, manager, election }: ReturnType<typeof createIot>) {
  const state = new Observed(NOT_MOUNTED);
  /** Null while this device doesn't print. */
  let current: HubDeps | null = null;
  /** An attachment whose number has passed takes back what it still subscribes. */
  let generation = 0;
  let release: (() => void)[] = [];

  // An answer that comes after the end changes nothing.
  const patch = (changes: Partial<HubServiceState>) => current && state.patch(changes);
  const noteStatus = () => patch({ lastStatusAt: houseNow().getTime() });

  function noteCommand(hub: HubDeps, type: string, ok: boolean): void {
    patch({ lastCommand: { type, ok, at: houseNow().getTime() }, realtimeEnabled: readHubRealtime(hub.db) });
    if (type === 'get_status') noteStatus();
  }
  const answers = createCommandAnswers(noteCommand);

  function detach(): void {
    generation += 1;
    for (const stop of release) stop();
    release = [];
  }

  /** Undefined when the till doesn't hear the topic. */
  async function subscribe([topic, hear, field]: Followed, own: number): Promise<IotSubscription | undefined> {
    const note = (subscription: HubServiceState[FollowedTopic]) =>
      field && own === generation && patch({ [field]: subscription });
    try {
      const subscription = await service.subscribe(topic, hear);
      note('subscribed');
      return subscription;
    } catch (error) {
      if (isSubscribeDenied(error)) {
        log.error('hub: sottoscrizione negata dal broker', topic);
        note('denied');
        return undefined;
      }
      log.error('hub: sottoscrizione non riuscita', topic, error);
      note('failed');
      if (own === generation) manager.requestReconnect(`subscribe-failed ${topic}`);
      return undefined;
    }
  }

  function hearOutcome({ db, locationId }: HubDeps, message: unknown): void {
    publishCloudOutcome(message);
    hearOfCharge(db, locationId, message).catch((error: unknown) =>
      log.error('carta cloud: esito di un altro dispositivo non annotato', error),
    );
  }

  function topicsOf(hub: HubDeps): Followed[] {
    const { locationId, terminalId, isHub } = hub;
    const answerHub = (message: unknown) =>
      answers
        .toHubCommand(hub, message)
        .catch((error: unknown) => log.error('hub: esito del comando non pubblicato', error));
    const answerTerminal = (message: unknown) =>
      answers
        .toTerminalCommand(hub, message)
        .catch((error: unknown) => log.error('cassa: esito del comando non pubblicato', error));
    return [
      [terminalOrderTicketsTopic(locationId, terminalId), (message) => onOrderTicket(hub, message), 'orderTickets'],
      [terminalPaymentsTopic(locationId, terminalId), (message) => onPayment(hub, message), 'payments'],
      [terminalCardOutcomesTopic(locationId, terminalId), (message) => hearOutcome(hub, message)],
      [terminalCatalogChangesTopic(locationId, terminalId), () => hub.onCatalogChanged()],
      [terminalCommandTopic(locationId, terminalId), answerTerminal, 'terminalCommands'],
      ...(isHub ? [[hubTopics(locationId).commands, answerHub, 'commands'] satisfies Followed] : []),
    ];
  }

  async function attach(booted: HubDeps): Promise<void> {
    const own = generation;
    const reading = election.lastReading();
    // The line of the till that this device was before is about to end.
    if (reading?.terminalId !== booted.terminalId) return;
    const hub = withRole(booted, reading.role === 'hub');
    current = hub;
    const { hubBefore } = reading;
    if (hubBefore) noteFormerHubHeard(hub.db, hub.locationId, hubBefore.terminalId, hubBefore.spokeAt);
    patch({ realtimeEnabled: readHubRealtime(hub.db) });
    // The hub has moved and the catalogue doesn't say so yet: two tills would drive the location's printers, or none.
    if (hub.isHub !== hub.isFiscalHub()) hub.onCatalogChanged();
    for (const followed of topicsOf(hub)) {
      const subscription = await subscribe(followed, own);
      if (own !== generation) return subscription?.unsubscribe();
      if (subscription) release.push(subscription.unsubscribe);
    }
    if (!hub.isHub) return;
    release.push(watchStandstill(hub, election.tellStandstill));
    const onError = (error: unknown) => log.warn('hub: battito dello stato non pubblicato', error);
    release.push(startStatusHeartbeat(hub, { onPublished: noteStatus, onError }));
    await publishHubStatus(hub).then(noteStatus, (error: unknown) =>
      log.warn('hub: primo stato non pubblicato', error),
    );
  }

  function follow(booted: HubDeps): void {
    const { connectionState, lastError } = manager.state.get();
    if (connectionState === state.get().connectionState) return;
    detach();
    const { role = null, hub = null } = election.lastReading() ?? {};
    patch({ ...NOTHING_SUBSCRIBED, connectionState, lastError, role, hub });
    if (connectionState !== 'connected') return;
    attach(booted).catch((error: unknown) => {
      log.error('hub: montaggio non riuscito', error);
      patch({ lastError: messageOf(error) });
    });
  }

  /** Somebody has looked at the paper. False where this device doesn't print. */
  function settle(work: (hub: HubDeps) => void): boolean {
    if (!current) return false;
    work(current);
    noteCommand(current, 'needs_check', true);
    return true;
  }

  return {
    state,
    getHubDeps: () => current,

    /** Calls the listener at once, too. */
    subscribeHubService(listener: () => void): () => void {
      listener();
      return state.subscribe(listener);
    },

    /** Works for the print stack until the answer is called. */
    startHubService(booted: HubDeps): () => void {
      current = booted;
      state.set({ ...NOT_MOUNTED, mounted: true, realtimeEnabled: readHubRealtime(booted.db) });
      const reconcile = () => void booted.receipts.reconcile();
      reconcile();
      const timer = setInterval(reconcile, RECEIPT_RECONCILE_INTERVAL_MS);
      const stopFollowing = manager.state.subscribe(() => follow(booted));
      follow(booted);
      return () => {
        clearInterval(timer);
        stopFollowing();
        detach();
        current = null;
        state.set(NOT_MOUNTED);
      };
    },

    reconcileReceiptsNow: () => void current?.receipts.reconcile(),

    async runHubCommandLocally(command: HubCommand): Promise<HubCommandOutcome> {
      if (!current) return refused(NO_HUB_TEXT);
      const hub = current;
      const outcome = await handleHubCommand(command, hub);
      noteCommand(hub, command.type, outcome.ok);
      return outcome;
    },

    resolveNeedsCheck: (entryId: string, isPrinted: boolean): boolean =>
      settle(({ ledger }) => (isPrinted ? ledger.markCompleted(entryId) : ledger.markQueued(entryId))),

    resolveNeedsCheckWithNumbers: (entryId: string, numbers: Required<FiscalNumbers>): boolean =>
      settle(({ ledger }) => ledger.markCompleted(entryId, numbers)),

    needsCheckPrefill: (entry: Pick<HubEntry, 'id' | 'jobAt'>): NeedsCheckPrefill =>
      current ? needsCheckPrefillOf(current, entry) : NO_PREFILL,
  };
}
