let granted = false;

/** The side menu has asked already: the session screen that opens next needn't ask again. */
export function grantChangeTill(): void {
  granted = true;
}

/** Good for one session screen. */
export function takeChangeTillGrant(): boolean {
  const taken = granted;
  granted = false;
  return taken;
}
