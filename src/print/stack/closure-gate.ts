/** What the closure of the fiscal day has to say about each fiscal printer. */
export interface ClosureGate {
  /** Whether the till closes the day by itself. */
  isActive(): boolean;
  /** Whether a document that was recorded then may go on to a printer. */
  mayAdmit(createdAt: string): boolean;
  mayPrintOn(printerId: string): boolean;
  /** Whether a printer that the tills share is among those opened for the day. */
  mayOpen(printerId: string): boolean;
  /** Its Z closure is under way, or owed. */
  isZPending(printerId: string): boolean;
  /** Whether it has printed since its last closure. */
  isOpenToday(printerId: string): boolean;
  noteDocument(printerId: string): void;
}

/** Where somebody closes the day by hand, every printer prints at any time. */
export const CLOSED_BY_HAND: ClosureGate = {
  isActive: () => false,
  mayAdmit: () => true,
  mayPrintOn: () => true,
  mayOpen: () => true,
  isZPending: () => false,
  isOpenToday: () => true,
  noteDocument() {},
};

/** The gate of a closure that is put together after those who ask it. */
export const gateOf = (closure: () => ClosureGate): ClosureGate => ({
  isActive: () => closure().isActive(),
  mayAdmit: (createdAt) => closure().mayAdmit(createdAt),
  mayPrintOn: (printerId) => closure().mayPrintOn(printerId),
  mayOpen: (printerId) => closure().mayOpen(printerId),
  isZPending: (printerId) => closure().isZPending(printerId),
  isOpenToday: (printerId) => closure().isOpenToday(printerId),
  noteDocument: (printerId) => closure().noteDocument(printerId),
});
