/** Hands an address to the application that takes it; fails when there is none. */
export type OpenLink = (url: string) => Promise<void>;
