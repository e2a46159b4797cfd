import { expect, it, vi } from 'vitest';
import type { NotificationService } from '../../../platform/notifications/notification-service';
import { openTillDb } from '../../../store/db/open-till';
import { askOnFirstVisit } from './ask-on-first-visit';
import { followWithReminders } from './reminder-loop';

const page = vi.hoisted(() => ({ name: 'Home', changed: () => {} }));
vi.mock('../../../ui/navigation/pos-navigation-ref', () => ({
  posNavigationRef: {
    isReady: () => true,
    getCurrentRoute: () => page,
    addListener(_event: string, listener: () => void) {
      page.changed = listener;
      return () => void (page.changed = () => {});
    },
  },
}));

const askPermission = vi.hoisted(() => vi.fn(async () => true));
vi.mock('../../../platform/notifications', () => ({
  pushProjectId: null,
  notificationService: { permissionGranted: async () => false, askPermission } satisfies Partial<NotificationService>,
}));

it('asks once, when the works are opened, and plans the reminders then, also where nothing can be pushed', async () => {
  const remind = vi.fn(async () => {});
  const stop = followWithReminders(openTillDb(':memory:'), () => null, remind);
  askOnFirstVisit(() => {});
  page.changed();
  expect(askPermission).not.toHaveBeenCalled();
  for (const name of ['Work', 'Home', 'Work']) {
    page.name = name;
    page.changed();
  }
  await vi.waitFor(() => expect(remind).toHaveBeenCalledOnce());
  expect(askPermission).toHaveBeenCalledOnce();
  stop();
});
