/** Opens the drawer that hangs on a ticket printer. */
export const CASH_DRAWER_KICK = Uint8Array.of(27, 112, 0, 25, 250);
