import { expect, it, vi } from 'vitest';
import type { NotificationService } from '../../../platform/notifications/notification-service';
import { subscribeFieldWork } from '../store/field-work-changes';
import { askOnFirstVisit } from './ask-on-first-visit';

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
  const replanned = vi.fn();
  const stop = subscribeFieldWork(replanned);
  askOnFirstVisit(() => {});
  page.changed();
  expect(askPermission).not.toHaveBeenCalled();
  for (const name of ['Work', 'Home', 'Work']) {
    page.name = name;
    page.changed();
  }
  await vi.waitFor(() => expect(replanned).toHaveBeenCalledExactlyOnceWith(null));
  expect(askPermission).toHaveBeenCalledOnce();
  stop();
});
