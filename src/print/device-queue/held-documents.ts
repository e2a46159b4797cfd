interface HeldDocument {
  createdAt: string;
  letGo(): void;
}

export type HeldDocuments = ReturnType<typeof createHeldDocuments>;

/** Documents that may not go to a printer before the fiscal day is closed. */
export function createHeldDocuments() {
  let held: HeldDocument[] = [];
  return {
    /** Completes when it may go on. */
    untilReleased: (createdAt: string) =>
      new Promise<void>((letGo) => {
        held.push({ createdAt, letGo });
      }),
    count: () => held.length,
    /** Those that were recorded before; null: all. */
    release(before: string | null): void {
      const isReleased = ({ createdAt }: HeldDocument) => before === null || createdAt < before;
      const released = held.filter(isReleased);
      held = held.filter((document) => !isReleased(document));
      for (const { letGo } of released) letGo();
    },
  };
}
