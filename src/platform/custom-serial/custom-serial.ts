/** The serial port of a till with a printer built in. Bytes pass as plain numbers. */
export interface CustomSerial {
  open(path: string, baud: number): Promise<void>;
  write(bytes: number[]): Promise<void>;
  read(timeoutMs: number): Promise<number[]>;
  close(): Promise<void>;
}
