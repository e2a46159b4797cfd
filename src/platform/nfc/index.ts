import { hasPlatformFeatureAsync } from 'expo-device';
import nfcManager, { Ndef, NfcAdapter, NfcEvents, NfcTech, type TagEvent } from 'react-native-nfc-manager';
import { log } from '../log';
import type { Nfc, NfcTag } from './nfc';

const EVERY_KIND =
  NfcAdapter.FLAG_READER_NFC_A |
  NfcAdapter.FLAG_READER_NFC_B |
  NfcAdapter.FLAG_READER_NFC_F |
  NfcAdapter.FLAG_READER_NFC_V;
const READING = { isReaderModeEnabled: true, readerModeFlags: EVERY_KIND };
/** Android would open the address of a tag that still lies there. */
const LET_GO_AFTER_MS = 2000;

const isSupported = () => hasPlatformFeatureAsync('android.hardware.nfc');

const failed = (error: unknown) => log.warn('nfc: lettura dei tag non cambiata', error);

let told: ((tag: NfcTag) => void) | null = null;
let lettingGo: ReturnType<typeof setTimeout> | undefined;

function watch(found: (tag: NfcTag) => void): () => void {
  clearTimeout(lettingGo);
  told = found;
  nfcManager.setEventListener(NfcEvents.DiscoverTag, (tag) => told?.({ serial: tag.id ?? '', url: urlOf(tag) }));
  nfcManager.registerTagEvent(READING).catch(failed);
  return () => {
    if (told !== found) return;
    told = null;
    lettingGo = setTimeout(() => void nfcManager.unregisterTagEvent().catch(failed), LET_GO_AFTER_MS);
  };
}

function urlOf({ ndefMessage = [] }: TagEvent): string | null {
  const record = ndefMessage.find((one) => Ndef.isType(one, Ndef.TNF_WELL_KNOWN, Ndef.RTD_URI));
  return record ? Ndef.uri.decodePayload(Uint8Array.from(record.payload)) : null;
}

async function write({ serial }: NfcTag, url: string, lock: boolean): Promise<boolean> {
  const message = Ndef.encodeMessage([Ndef.uriRecord(url)]);
  await nfcManager.connect([NfcTech.Ndef, NfcTech.NdefFormatable]);
  try {
    const tag = await nfcManager.getTag();
    if (tag?.id !== serial) throw new Error('Another tag lies there by now');
    // Locked by an earlier try, of which nobody heard.
    if (tag.isWritable === false && urlOf(tag) === url) return true;
    if (!tag.techTypes?.includes('android.nfc.tech.Ndef')) return await format(message, lock);
    await nfcManager.ndefHandler.writeNdefMessage(message);
    return lock && (await makeReadOnly());
  } finally {
    await nfcManager.close().catch(() => {});
  }
}

/** A tag fresh from the factory takes its first address and its lock in one. */
async function format(message: number[], lock: boolean): Promise<boolean> {
  const { ndefFormatableHandlerAndroid: fresh } = nfcManager;
  if (lock) {
    try {
      await fresh.formatNdef(message, { readOnly: true });
      return true;
    } catch {
      // Some can't be locked.
    }
  }
  await fresh.formatNdef(message, { readOnly: false });
  return false;
}

async function makeReadOnly(): Promise<boolean> {
  try {
    // Its types don't say so, but it answers whether the tag took it.
    return ((await nfcManager.ndefHandler.makeReadOnly()) as unknown) === true;
  } catch {
    return false;
  }
}

export const nfc: Nfc = {
  isSupported,
  isOn: async () => (await isSupported()) && nfcManager.isEnabled(),
  watch,
  write,
};
