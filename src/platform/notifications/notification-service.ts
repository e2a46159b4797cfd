/** What a notification carries for the screen that its tap opens. */
export type NoticeData = Record<string, unknown>;

export interface LocalNotice {
  id?: string;
  title: string;
  body: string;
  data?: NoticeData;
  at: Date;
}

export interface ScheduledNotice {
  id: string;
  data: NoticeData;
}

/** The place's own service: it may fail at anything. The till calls the functions of notifications.ts, which don't. */
export interface NotificationService {
  permissionGranted(): Promise<boolean>;
  askPermission(): Promise<boolean>;
  showInForeground(): void;
  /** The data of the notification whose tap opened the app. */
  lastTapped(): Promise<NoticeData | null>;
  /** Answers the notice's id. */
  schedule(notice: LocalNotice): Promise<string>;
  cancel(id: string): Promise<void>;
  listScheduled(): Promise<ScheduledNotice[]>;
  /** Takes away all that stands in the device's list, pushed or its own. */
  dismissShown(): Promise<void>;
  pushToken(projectId: string): Promise<string | null>;
  /** Answers how to stop listening. */
  onTapped(handler: (data: NoticeData) => void): () => void;
}
