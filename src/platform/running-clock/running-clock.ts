/** A clock that nobody can set, and that runs on while the device sleeps. It begins anew when the device starts. */
export interface RunningClock {
  /** Milliseconds since the device started. */
  now(): number;
  /** Another one after each start of the device: only within one can two times be compared. */
  boot: string;
}
