import type { NotificationService } from './notification-service';

export const pushProjectId: string | null = null;

export const notificationService: NotificationService | null = null;
