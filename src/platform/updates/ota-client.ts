/** Newer scripts for the app. */
interface PublishedUpdate {
  /** The app can't go on without them. */
  mandatory: boolean;
}

/** Replaces the app's scripts, without anything to install. */
export interface OtaClient {
  /** Null when there is nothing newer. */
  checkForUpdate(): Promise<PublishedUpdate | null>;
  /** Downloads the newest scripts. They are used from the next start of the app, however it comes about. */
  fetchUpdate(): Promise<PublishedUpdate>;
  /** Starts the app anew with them. Whatever stands after this call may still run for a while. */
  reload(): Promise<void>;
  /** Tells how much is there, from 0 to 1; answers how to stop listening. */
  onDownloadProgress?(listener: (fraction: number) => void): () => void;
}

export const NULL_OTA_CLIENT: OtaClient = {
  checkForUpdate: async () => null,
  fetchUpdate: async () => ({ mandatory: false }),
  reload: async () => {
    throw new Error('gli aggiornamenti automatici sono spenti');
  },
};
