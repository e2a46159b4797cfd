const inHand = new Set<string>();

/**
 * Keeps a work on the device for as long as somebody is writing in it, whoever the office gives it to meanwhile. Answers how
 * to put it down.
 */
export function takeWorkInHand(workId: string): () => void {
  inHand.add(workId);
  return () => void inHand.delete(workId);
}

export const isWorkInHand = (workId: string): boolean => inHand.has(workId);
