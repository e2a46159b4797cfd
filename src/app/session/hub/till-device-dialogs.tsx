import type { LocalDb } from '../../../store/local-db';
import type { TillSession } from '../../../store/session/till-session';
import type { IotLink, TillDevices } from '../devices';

export interface TillDeviceDialogsProps {
  db: LocalDb;
  session: TillSession;
  iot?: IotLink;
  devices?: TillDevices;
  onExitSession: () => void;
}

/** What a till at work may have to ask or tell at any moment about the devices of its location. */
export function TillDeviceDialogs(_props: TillDeviceDialogsProps) {
  return null;
}
