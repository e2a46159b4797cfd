import Constants from 'expo-constants';
import * as Notifications from 'expo-notifications';
import type { NotificationService } from './notification-service';

/** The app's project at the push service, `extra.eas.projectId` of the app's configuration; a build without one has no push. */
export const pushProjectId: string | null = Constants.expoConfig?.extra?.eas?.projectId ?? null;

const CHANNEL = 'default';

/** Android asks for the permission only once an app has a channel; older devices never ask, so scheduling opens it too. */
const openChannel = () =>
  Notifications.setNotificationChannelAsync(CHANNEL, {
    name: 'Avvisi',
    importance: Notifications.AndroidImportance.HIGH,
  });

export const notificationService: NotificationService | null = {
  permissionGranted: async () => (await Notifications.getPermissionsAsync()).granted,
  async askPermission() {
    await openChannel();
    return (await Notifications.requestPermissionsAsync()).granted;
  },
  showInForeground: () =>
    Notifications.setNotificationHandler({
      handleNotification: async () => ({
        shouldShowBanner: true,
        shouldShowList: true,
        shouldPlaySound: true,
        shouldSetBadge: false,
      }),
    }),
  async lastTapped() {
    const response = await Notifications.getLastNotificationResponseAsync();
    // Android remembers it for as long as the process lives, also when an update loads the scripts anew.
    Notifications.clearLastNotificationResponse();
    return response?.notification.request.content.data ?? null;
  },
  async schedule({ id, title, body, data = {}, at }) {
    await openChannel();
    return Notifications.scheduleNotificationAsync({
      identifier: id,
      content: { title, body, data },
      trigger: { type: Notifications.SchedulableTriggerInputTypes.DATE, date: at, channelId: CHANNEL },
    });
  },
  cancel: (id) => Notifications.cancelScheduledNotificationAsync(id),
  listScheduled: async () =>
    (await Notifications.getAllScheduledNotificationsAsync()).map(({ identifier, content }) => ({
      id: identifier,
      data: content.data ?? {},
    })),
  dismissShown: () => Notifications.dismissAllNotificationsAsync(),
  pushToken: async (projectId) =>
    (await Notifications.getExpoPushTokenAsync(projectId ? { projectId } : undefined)).data || null,
  onTapped(handler) {
    const subscription = Notifications.addNotificationResponseReceivedListener(({ notification }) =>
      handler(notification.request.content.data ?? {}),
    );
    return () => subscription.remove();
  },
};
