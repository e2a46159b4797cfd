import { onCloudReturn } from '../../api/cloud-line';
import type { GraphqlExecutor } from '../../api/graphql-executor';
import { PosReservationsDocument, ReservationUpdatedDocument } from '../../api/operations/orders/reservations';
import { subscribeGraphql } from '../../api/subscribe-graphql';
import { log } from '../../platform/log';
import { houseNow } from '../../store/server-clock';
import { Observed } from '../../platform/observed';
import { toReservationRows, type ReservationRow } from './reservation-row';
import { reservationDayWindow } from './reservation-times';

const READ_AGAIN_MS = 300_000;
const RETRY_MS = 10_000;
/** The cloud tells of a busy moment in many words; one read answers them all. */
const NEWS_MS = 500;

export interface ReservationListState {
  rows: readonly ReservationRow[];
  status: 'loading' | 'ready' | 'failed';
}

export const readReservations = async (
  cloud: GraphqlExecutor,
  locationId: string,
  now: Date,
): Promise<ReservationRow[]> => {
  const variables = { locationId, ...reservationDayWindow(now) };
  return toReservationRows((await cloud.execute(PosReservationsDocument, variables)).reservations);
};

/** Calls back whenever something may have changed that nobody else tells of. */
export type ListenForReservations = (locationId: string, onNews: () => void) => () => void;

const listenForReservations: ListenForReservations = (locationId, onNews) => {
  const stops = [
    subscribeGraphql(
      ReservationUpdatedDocument,
      { locationId },
      {
        onNext: onNews,
        onError: ({ message }) => log.warn('prenotazioni: la sottoscrizione si è fermata', message),
      },
    ),
    onCloudReturn(onNews),
  ];
  return () => {
    for (const stop of stops) stop();
  };
};

/** Who is expected today. Only the cloud knows, so the list is as good as its last read. */
export class ReservationList {
  readonly state = new Observed<ReservationListState>({ rows: [], status: 'loading' });
  private readonly cloud: GraphqlExecutor;
  private readonly locationId: string;
  private readonly listen: ListenForReservations;
  private isFollowed = false;
  private isReading = false;
  private isAskedAgain = false;
  private next: ReturnType<typeof setTimeout> | undefined;
  private news: ReturnType<typeof setTimeout> | undefined;

  constructor(cloud: GraphqlExecutor, locationId: string, listen = listenForReservations) {
    this.cloud = cloud;
    this.locationId = locationId;
    this.listen = listen;
  }

  /** Keeps the list up to date until the function that it answers is called. */
  readonly follow = (): (() => void) => {
    this.isFollowed = true;
    void this.refresh();
    const stopListening = this.listen(this.locationId, () => {
      this.news ??= setTimeout(() => {
        this.news = undefined;
        void this.refresh();
      }, NEWS_MS);
    });
    return () => {
      this.isFollowed = false;
      stopListening();
      clearTimeout(this.next);
      clearTimeout(this.news);
      this.news = undefined;
    };
  };

  /** One read at a time. What is asked meanwhile is about something newer, and read right after. */
  readonly refresh = async (): Promise<void> => {
    if (!this.isFollowed) return;
    this.isAskedAgain = this.isReading;
    if (this.isReading) return;
    this.isReading = true;
    clearTimeout(this.next);
    await this.read();
    this.isReading = false;
    if (this.isAskedAgain) return this.refresh();
    if (this.isFollowed)
      this.next = setTimeout(this.refresh, this.state.get().status === 'failed' ? RETRY_MS : READ_AGAIN_MS);
  };

  private async read(): Promise<void> {
    try {
      const rows = await readReservations(this.cloud, this.locationId, houseNow());
      this.state.set({ rows, status: 'ready' });
    } catch (error) {
      log.warn('prenotazioni: lettura non riuscita', error);
      this.state.patch({ status: 'failed' });
    }
  }
}
