interface ErrorUtils {
  getGlobalHandler(): (error: unknown, isFatal?: boolean) => void;
  setGlobalHandler(handler: (error: unknown, isFatal?: boolean) => void): void;
}

/** Android ends the app at an error that nobody has caught, which a browser doesn't: not at one that `passes`. */
export function outlive(passes: (error: unknown) => boolean): void {
  const { ErrorUtils: errors } = globalThis as { ErrorUtils?: ErrorUtils };
  if (!errors) return;
  const end = errors.getGlobalHandler();
  errors.setGlobalHandler((error, isFatal) => {
    if (!passes(error)) end(error, isFatal);
  });
}
