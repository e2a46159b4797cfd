/** Whether the device has a network at all. It says nothing of the cloud: that is known from the last call made to it. */
export interface Network {
  isConnected(): Promise<boolean>;
  /** Answers how to stop listening. */
  onChange(listener: (connected: boolean) => void): () => void;
}
