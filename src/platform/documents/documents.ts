/** Deletes a folder of the app's private documents with everything in it. One that isn't there is no failure. */
export type DeleteFolder = (name: string) => Promise<void>;
