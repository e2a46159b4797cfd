import type { HandsFree } from '../../platform/hands-free/hands-free';
import { log } from '../../platform/log';
import type { LocalDb } from '../../store/local-db';
import { clearCallDevice, readCallDevice, writeCallDevice, type CallDevice } from '../../store/settings/call-device';
import { Observed } from '../../platform/observed';
import { CallAtHand } from './call-at-hand';
import { followCalls } from './follow-calls';
import { keepLinked, type InTurn, type LinkStatus } from './keep-linked';

export interface PhoneState {
  /** "unavailable": this device can't reach a phone. "unpaired": none was chosen. */
  status: 'unavailable' | 'unpaired' | LinkStatus;
  /** Null when no phone is chosen. */
  deviceName: string | null;
}

export interface PhoneConnection {
  state: Pick<Observed<PhoneState>, 'get' | 'subscribe'>;
  atHand: CallAtHand;
  /** Links the chosen phone, afresh if need be. */
  retry(): void;
  choose(device: CallDevice): void;
  forget(): void;
  stop(): void;
}

/** The link to the phone that was chosen for this till, and the calls that come over it. */
export function createPhoneConnection(db: LocalDb, phones: HandsFree | null): PhoneConnection {
  const stateWith = (status: PhoneState['status']): PhoneState => ({
    status,
    deviceName: readCallDevice(db)?.name ?? null,
  });
  const atRest = () => stateWith(phones ? 'unpaired' : 'unavailable');

  const state = new Observed(atRest());
  const atHand = new CallAtHand();
  const heard = followCalls(db, atHand);
  const inTurn = oneAfterAnother();
  let end = () => {};

  function begin(): void {
    end();
    end = () => {};
    const device = readCallDevice(db);
    if (!phones || !device) return state.set(atRest());
    const show = (status: LinkStatus) => state.set(stateWith(status));
    end = keepLinked({ phones, address: device.address, inTurn, show, heard });
  }

  return {
    state,
    atHand,
    retry: begin,
    choose(device) {
      writeCallDevice(db, device);
      begin();
    },
    forget() {
      clearCallDevice(db);
      begin();
    },
    stop: () => end(),
  };
}

/** Bluetooth takes one wish at a time: what was asked before must be through. */
function oneAfterAnother(): InTurn {
  let last = Promise.resolve();
  return (work) => {
    last = last.then(work).catch((error: unknown) => log.warn('chiamate: telefono non scollegato', error));
  };
}
