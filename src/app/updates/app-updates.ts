import { subscribeToForeground } from '../../platform/foreground/subscribe-to-foreground';
import type { OtaClient } from '../../platform/updates/ota-client';
import { Observed } from '../../platform/observed';
import { APP_NOT_STARTED, type AppAtWork, type UpdateAudience } from './app-at-work';
import { OtaUpdate } from './ota-update';
import { outcomeText } from './policy/open-update-url';
import { Restart, type RestartSource } from './restart/restart';
import { StoreUpdate } from './store-update';
import { decideUnified, describeDialog, type UpdateDecision, type UpdateDialogModel } from './update-decision';

const UPDATE_CHECK_INTERVAL_MS = 15 * 60_000;

/** What the user sees of all updates: at most a dialog over the app or a chip in its bar. */
export interface ShownUpdate {
  audience: UpdateAudience;
  dialog: UpdateDialogModel | null;
  chip: Extract<UpdateDecision, { kind: 'chip' }> | null;
  /** What went wrong the last time somebody went to install a build. */
  outcomeText: string | null;
}

const NO_UPDATE: ShownUpdate = { audience: 'till', dialog: null, chip: null, outcomeText: null };

/** Keeps the app up to date, and restarts it only when that cuts nothing off. */
export class AppUpdates {
  readonly shown = new Observed<ShownUpdate>(NO_UPDATE);
  private readonly store = new StoreUpdate();
  private readonly ota: OtaUpdate;
  private readonly restart: Restart;
  private app = APP_NOT_STARTED;
  /** What the last mandatory restart was for, and whether there was a queue to wait for. */
  private begun: { source: RestartSource | null; hadQueue: boolean } = { source: null, hadQueue: false };

  constructor(client: OtaClient) {
    this.ota = new OtaUpdate(client);
    this.restart = new Restart(
      () => this.app,
      () => client.reload(),
    );
    for (const { state } of [this.store, this.ota, this.restart]) state.subscribe(this.follow);
  }

  /** For the life of the process. */
  start(): void {
    this.check();
    setInterval(this.check, UPDATE_CHECK_INTERVAL_MS);
    subscribeToForeground(this.check);
  }

  /** From now on this is what a restart would interrupt. */
  watch(app: AppAtWork): void {
    this.app = app;
    app.onChange(this.follow);
    this.follow();
  }

  readonly install = (): void => void this.store.open();

  /** Whether it went on from there; if not, `outcomeText` says why. */
  readonly confirmChip = async (): Promise<boolean> => {
    const { chip } = this.shown.get();
    if (chip?.source === 'native') {
      await this.store.open();
      return this.shown.get().outcomeText === null;
    }
    if (chip) void this.restart.run('ota');
    return true;
  };

  readonly retry = (): void => {
    const failed = this.shown.get().dialog?.status.kind;
    if (failed === 'failed') void this.ota.check();
    else if (failed === 'offline') this.app.sendNow();
    else if (failed === 'reload-failed') void this.restart.run('ota');
  };

  readonly giveUp = (): void => this.restart.giveUp();

  private readonly check = (): void => {
    void this.store.check();
    void this.ota.check();
  };

  private readonly follow = (): void => {
    const { status, outcome } = this.store.state.get();
    const decision = decideUnified(status, this.ota.state.get(), this.app.isMoneyInFlight());
    this.shown.set({
      audience: this.app.audience(),
      dialog: describeDialog(decision, this.restart.state.get()),
      chip: decision.kind === 'chip' ? decision : null,
      outcomeText: outcomeText(outcome),
    });
    this.prepareFor(decision);
  };

  /** A mandatory update begins by itself, and again when there turns out to be a queue to wait for. */
  private prepareFor(decision: UpdateDecision): void {
    const source = decision.kind === 'mandatory' && !decision.download ? decision.source : null;
    if (source && this.restart.isRunning) return;
    const hadQueue = this.app.queue() !== null;
    const isNew = source !== this.begun.source || (hadQueue && !this.begun.hadQueue);
    this.begun = { source, hadQueue };
    if (source && isNew) void this.restart.run(source);
  }
}
