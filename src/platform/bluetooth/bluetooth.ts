/** Bluetooth classic, to devices that are already paired. */
export interface Bluetooth {
  /** Asks the user for whatever is still missing. */
  requestPermissions(): Promise<boolean>;
  isEnabled(): Promise<boolean>;
  connect(address: string): Promise<void>;
  /** Answers whether the device took the bytes. */
  write(address: string, base64: string): Promise<boolean>;
  disconnect(address: string): Promise<void>;
}
