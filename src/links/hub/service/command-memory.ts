/** What became of the latest commands, by their ids: one that comes again is answered again, and not done twice. */
export function createCommandMemory<Outcome>(size: number) {
  const outcomes = new Map<string, Promise<Outcome>>();

  return (commandId: string, run: () => Promise<Outcome>): { outcome: Promise<Outcome>; isRepeated: boolean } => {
    const known = outcomes.get(commandId);
    if (known) return { outcome: known, isRepeated: true };
    const outcome = run();
    outcomes.set(commandId, outcome);
    if (outcomes.size > size) outcomes.delete(outcomes.keys().next().value!);
    return { outcome, isRepeated: false };
  };
}
