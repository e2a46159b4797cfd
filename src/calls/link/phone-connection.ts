import type { HandsFree } from '../../platform/hands-free/hands-free';
import type { PhoneCaller } from '../../platform/hands-free/link-to-phone';
import { log } from '../../platform/log';
import type { LocalDb } from '../../store/local-db';
import { clearCallDevice, readCallDevice, writeCallDevice, type CallDevice } from '../../store/settings/call-device';
import { Observed } from '../../ui/kit/observed';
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
  /** Whoever calls, from then on. */
  onCaller(listener: (caller: PhoneCaller) => void): () => void;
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
  const listeners = new Set<(caller: PhoneCaller) => void>();
  const calls = followCalls(db);
  const heard = {
    indicator: calls.indicator,
    calling(caller: PhoneCaller) {
      calls.calling(caller);
      for (const listener of listeners) listener(caller);
    },
  };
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
    onCaller(listener) {
      listeners.add(listener);
      return () => void listeners.delete(listener);
    },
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
