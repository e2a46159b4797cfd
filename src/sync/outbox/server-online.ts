let reader: (() => boolean) | null = null;

/** Lets gestures ask whether the cloud can be reached without knowing the sync engine. */
export function setServerOnlineReader(read: () => boolean): void {
  reader = read;
}

export const serverOnlineNow = (): boolean => reader?.() ?? true;
