import { answerTo, ask, type Door } from '../tcp/door';
import type { Nfc } from './nfc';

/** Tags for a page, which can feel none itself: the door knows what lies under the device. */
export function nfcThroughDoor(door: Door): Nfc {
  const isOn = () => answerTo<'hasNfc', boolean>(door, 'hasNfc', {}).catch(() => false);
  return {
    isSupported: isOn,
    isOn,
    watch(found) {
      const line = ask(door, 'watchTags', {}, { tag: ({ tag }) => found(tag) });
      return () => {
        line.onmessage = null;
        line.close();
      };
    },
    write: ({ serial }, url, lock) => answerTo<'writeTag', boolean>(door, 'writeTag', { serial, url, lock }),
  };
}
