import { serverAnswered, type GraphqlExecutor } from '../../api/graphql-executor';
import {
  PosOnlineOrderSettingsDocument,
  PosSetOnlineOrdersPausedDocument,
  type OnlineOrderChannel,
} from '../../api/operations/orders/online-orders';
import { log } from '../../platform/log';
import { Observed } from '../../platform/observed';
import type { AwayChannel } from './read-channel-orders';

export interface OnlineOrdersState {
  /** Null while nothing is known, and where guests can't order online. */
  entry: OnlineOrderChannel | null;
  isChanging: boolean;
}

const FAILURE = 'Non sono riuscito a mettere in pausa o riprendere gli ordini online.';

/** Whether guests can order online on a channel. The cloud keeps that, and only what it says is shown. */
export class OnlineOrders {
  readonly state = new Observed<OnlineOrdersState>({ entry: null, isChanging: false });
  private readonly cloud: GraphqlExecutor;
  private readonly locationId: string;
  private readonly channel: AwayChannel;
  /** What was asked before a change says nothing about what came of it. */
  private changes = 0;

  constructor(cloud: GraphqlExecutor, locationId: string, channel: AwayChannel) {
    this.cloud = cloud;
    this.locationId = locationId;
    this.channel = channel;
  }

  readonly read = async (): Promise<void> => {
    const { changes } = this;
    try {
      const { locationId, channel } = this;
      const { onlineOrderSettings } = await this.cloud.execute(PosOnlineOrderSettingsDocument, { locationId });
      if (changes !== this.changes) return;
      const entry = onlineOrderSettings.channels.find((known) => known.channel === channel);
      this.state.patch({ entry: entry?.enabled ? entry : null });
    } catch (error) {
      log.warn('ordini online: lettura non riuscita', error);
    }
  };

  /** Pauses online orders or takes them up again. Answers what went wrong, or null. */
  readonly toggle = async (): Promise<string | null> => {
    const { entry, isChanging } = this.state.get();
    if (entry === null || isChanging) return null;
    this.state.patch({ isChanging: true });
    const failure = await this.pause(!entry.paused);
    this.state.patch({ isChanging: false });
    return failure;
  };

  private async pause(paused: boolean): Promise<string | null> {
    const { locationId, channel } = this;
    try {
      const input = { locationId, channel, paused };
      const { setOnlineOrdersPaused: entry } = await this.cloud.execute(PosSetOnlineOrdersPausedDocument, { input });
      this.changes += 1;
      this.state.patch({ entry });
      await this.read();
      return null;
    } catch (error) {
      log.warn('ordini online: pausa non riuscita', error);
      // The cloud may have done it all the same, and only its answer was lost.
      this.changes += 1;
      if (!serverAnswered(error)) await this.read();
      return this.state.get().entry?.paused === paused ? null : FAILURE;
    }
  }
}
