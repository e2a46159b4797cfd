/** A device as Bluetooth names it. */
export interface NearbyDevice {
  address: string;
  name: string;
}

export interface FoundDevice extends NearbyDevice {
  /** Paired with the till. */
  bonded: boolean;
}

export interface PipeEvents {
  received(bytes: Uint8Array): void;
  /** The phone is gone. May also come after `close`. */
  closed(): void;
}

/** Bytes to a phone and back. */
export interface PhonePipe {
  write(bytes: Uint8Array): void;
  /** Resolves when the phone is free for another link. */
  close(): Promise<void>;
}

/** What a till needs to be the hands-free set of a phone. Whatever goes wrong rejects. */
export interface HandsFree {
  /** Asks the user for whatever is still missing. Some devices want more of whoever searches than of whoever links. */
  requestPermissions(toSearch?: boolean): Promise<boolean>;
  hasPermissions(): Promise<boolean>;
  listPaired(): Promise<NearbyDevice[]>;
  /** Resolves when the search is over. A device may be found more than once. */
  search(found: (device: FoundDevice) => void): Promise<void>;
  stopSearch(): Promise<void>;
  /** Answers whether the device is paired now. */
  pair(address: string): Promise<boolean>;
  openSettings(): void;
  openPipe(address: string, on: PipeEvents): Promise<PhonePipe>;
}
