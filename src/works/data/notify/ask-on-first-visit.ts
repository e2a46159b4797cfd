import { askPushPermissionAndRegister } from '../../../api/push-registration';
import { requestNotificationPermission } from '../../../platform/notifications/notifications';
import { posNavigationRef } from '../../../ui/navigation/pos-navigation-ref';
import { remindFromNowOn } from './reminder-loop';

/** Asks for the permission to notify once somebody opens the works, and not before they know what it is good for. */
export function askOnFirstVisit(onAsked: () => void): () => void {
  let stopListening = () => {};
  function look(): void {
    if (!posNavigationRef.isReady() || posNavigationRef.getCurrentRoute()?.name !== 'Work') return;
    stopListening();
    onAsked();
    void ask();
  }
  stopListening = posNavigationRef.addListener('state', look);
  look();
  return () => stopListening();
}

async function ask(): Promise<void> {
  const outcome = await askPushPermissionAndRegister();
  // The device's own reminders need the permission too where nothing can be pushed.
  if (outcome === 'unsupported') await requestNotificationPermission();
  remindFromNowOn();
}
