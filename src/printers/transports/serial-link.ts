/** The line to a printer built into the till. */
export interface SerialLink {
  open(path: string, baud: number): Promise<void>;
  write(bytes: Uint8Array): Promise<void>;
  /** What arrived within the time: nothing is no failure. 0 answers what is waiting. */
  read(timeoutMs: number): Promise<Uint8Array>;
  close(): Promise<void>;
}
