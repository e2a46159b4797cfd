import { log } from '../../platform/log';
import type { HandsFree } from '../../platform/hands-free/hands-free';
import { linkToPhone, type PhoneLink, type PhoneNews } from '../../platform/hands-free/link-to-phone';

export type LinkStatus = 'connecting' | 'connected' | 'disconnected';

/** Runs a piece of work after those that came before it. */
export type InTurn = (work: () => Promise<void>) => void;

interface Linking {
  phones: HandsFree;
  address: string;
  inTurn: InTurn;
  show(status: LinkStatus): void;
  heard: Omit<PhoneNews, 'lost'>;
}

const RETRY_MS = 15_000;

/** Links the till to a phone, again and again, until the answered function ends it. */
export function keepLinked({ phones, address, inTurn, show, heard }: Linking): () => void {
  let isOver = false;
  let asksForPermissions = true;
  let link: PhoneLink | null = null;
  let retry: ReturnType<typeof setTimeout> | undefined;

  function tryLater(): void {
    link = null;
    if (isOver) return;
    show('disconnected');
    clearTimeout(retry);
    retry = setTimeout(() => {
      show('connecting');
      inTurn(attempt);
    }, RETRY_MS);
  }

  async function mayConnect(): Promise<boolean> {
    // Later the question would come over whatever the operator is doing.
    const asks = asksForPermissions;
    asksForPermissions = false;
    return asks ? askForPermissions(phones) : phones.hasPermissions();
  }

  async function attempt(): Promise<void> {
    if (isOver) return;
    try {
      if (!(await mayConnect())) return tryLater();
      if (isOver) return;
      let isLost = false;
      const made = await linkToPhone(phones.openPipe, address, {
        indicator: (line) => isOver || heard.indicator(line),
        calling: (caller) => isOver || heard.calling(caller),
        lost() {
          isLost = true;
          tryLater();
        },
      });
      // Nobody hears this phone any more, but it would believe that it has a hands-free set.
      if (isOver) return void (await made.close());
      if (isLost) return;
      link = made;
      show('connected');
    } catch (error) {
      if (!isOver) log.warn('chiamate: connessione al telefono fallita', error);
      tryLater();
    }
  }

  show('connecting');
  inTurn(attempt);
  return () => {
    isOver = true;
    clearTimeout(retry);
    inTurn(async () => link?.close());
  };
}

export async function askForPermissions(phones: HandsFree, toSearch = false): Promise<boolean> {
  try {
    return await phones.requestPermissions(toSearch);
  } catch (error) {
    log.warn('chiamate: richiesta permessi Bluetooth fallita', error);
    return false;
  }
}
