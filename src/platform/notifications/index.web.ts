import { isRecord, parseJson } from '../../domain/json';
import { newId } from '../random/new-id';
import type { LocalNotice, NoticeData, NotificationService } from './notification-service';

/** Pages of this till are not registered for push. */
export const pushProjectId: string | null = null;

const LONGEST_TIMER_MS = 2 ** 31 - 1;

interface Pending {
  notice: LocalNotice;
  timer?: ReturnType<typeof setTimeout>;
}

const pending = new Map<string, Pending>();
const shown = new Set<Notification>();
const tapHandlers = new Set<(data: NoticeData) => void>();

function show(id: string, { title, body, data = {} }: LocalNotice): void {
  pending.delete(id);
  const notification = new Notification(title, { body, tag: id });
  shown.add(notification);
  notification.onclose = () => shown.delete(notification);
  notification.onclick = () => {
    window.focus();
    for (const handler of tapHandlers) handler(data);
  };
}

function arm(id: string, entry: Pending): void {
  const wait = entry.notice.at.getTime() - Date.now();
  entry.timer =
    wait > LONGEST_TIMER_MS
      ? setTimeout(() => arm(id, entry), LONGEST_TIMER_MS)
      : setTimeout(() => show(id, entry.notice), wait);
}

function cancel(id: string): void {
  clearTimeout(pending.get(id)?.timer);
  pending.delete(id);
}

/** A notification from outside leads to the till's address with its data behind it, whether or not the page is open. */
function takeTapped(): NoticeData | null {
  const { hash, pathname, search } = window.location;
  const given = new URLSearchParams(hash.slice(1)).get('notice');
  if (given === null) return null;
  history.replaceState(history.state, '', pathname + search);
  const data = parseJson(given);
  return isRecord(data) ? data : null;
}

/** Notices live as long as the page: whoever schedules them does so again after a reload, from what `listScheduled` lacks. */
export const notificationService: NotificationService | null =
  'Notification' in globalThis
    ? {
        permissionGranted: async () => Notification.permission === 'granted',
        askPermission: async () => (await Notification.requestPermission()) === 'granted',
        showInForeground: () => {},
        lastTapped: async () => takeTapped(),
        async schedule(notice) {
          const id = notice.id ?? newId();
          cancel(id);
          const entry: Pending = { notice };
          pending.set(id, entry);
          arm(id, entry);
          return id;
        },
        cancel: async (id) => cancel(id),
        listScheduled: async () => [...pending].map(([id, { notice }]) => ({ id, data: notice.data ?? {} })),
        async dismissShown() {
          for (const notification of shown) notification.close();
        },
        pushToken: async () => null,
        onTapped(handler) {
          const followAddress = () => {
            const data = takeTapped();
            if (data) handler(data);
          };
          tapHandlers.add(handler);
          window.addEventListener('hashchange', followAddress);
          return () => {
            tapHandlers.delete(handler);
            window.removeEventListener('hashchange', followAddress);
          };
        },
      }
    : null;
