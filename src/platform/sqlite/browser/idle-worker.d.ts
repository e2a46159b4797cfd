interface Window {
  /** Runs the script whose address it is sent, which then hears whatever follows. */
  idleWorker?: Worker;
}

declare namespace NodeJS {
  interface Require {
    /** The bundler makes the module a program of its own, and gives its address. */
    unstable_resolveWorker(module: string): string;
  }
}
