/** A tag that was held to the device. */
export interface NfcTag {
  /** No other tag has it. */
  serial: string;
  /** The address that it carries. */
  url: string | null;
}

export interface Nfc {
  /** Whether the device has what reads and writes tags. */
  isSupported(): Promise<boolean>;
  /** Whether it is switched on too. */
  isOn(): Promise<boolean>;
  /**
   * Tells of every tag that is held to the device, and perhaps again of one that stays there. Until this is stopped no
   * other application opens what a tag carries.
   */
  watch(found: (tag: NfcTag) => void): () => void;
  /**
   * Writes an address on the tag that was found last and, if wished, makes it unchangeable for ever: the answer says
   * whether that came about. Fails when nothing was written.
   */
  write(tag: NfcTag, url: string, lock: boolean): Promise<boolean>;
}
