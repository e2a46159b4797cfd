export interface Nfc {
  /** Whether the device has what reads and writes tags. */
  isSupported(): Promise<boolean>;
}
