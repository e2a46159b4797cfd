/** The printer built into Sunmi terminals, behind the terminal's own printing service. */
export interface SunmiPrinter {
  /** Binds the service and sets the printer up. Fails on any other device. */
  prepare(): Promise<void>;
  sendRaw(base64: string): Promise<void>;
  readState(): Promise<{ state: number; description: string }>;
  /** Absent on a device that has none to open. */
  openDrawer?(): Promise<void>;
}
