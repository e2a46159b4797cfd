// Each fiscal printer that prints on a day needs a closure that night, and its memory holds only so many. So the printers
// that the tills share are opened one after another, as the queue grows.

/** How far the head may be ahead of the others in closures before it hands over. */
export const HEAD_SWITCH_CLOSURES_GAP = 20;
/** The next printer opens when the open ones would take longer than this for what waits. */
export const OPEN_NEXT_AFTER_MS = 20 * 60_000;

export interface SharedPrinter {
  id: string;
  priority: number;
  /** In its whole life; null when unknown. */
  closures: number | null;
  /** It has printed today. */
  openToday: boolean;
  /** It asks for a closure before it prints anything else. */
  needsClosure: boolean;
  usable: boolean;
}

/** Unknown closures come last. */
const fewestClosuresFirst = (a: SharedPrinter, b: SharedPrinter) =>
  a.closures === b.closures ? a.priority - b.priority : (a.closures ?? Infinity) - (b.closures ?? Infinity);

const isLeftOpen = ({ needsClosure, openToday }: SharedPrinter) => needsClosure && !openToday;

/** The printer that the day begins with. `head` is the one of the day before; null without any printer. */
export function pickHead(rts: readonly SharedPrinter[], head: string | null): string | null {
  const inOrder = [...rts].sort(fewestClosuresFirst);
  const usable = inOrder.filter((printer) => printer.usable);
  const considered = usable.length > 0 ? usable : inOrder;
  const [best] = considered;
  if (!best) return null;
  if (usable.length > 0 && usable.every(isLeftOpen)) return best.id;

  const isCloseToBest = ({ closures }: SharedPrinter) =>
    closures === null || best.closures === null || closures - best.closures <= HEAD_SWITCH_CLOSURES_GAP;
  const current = considered.find(({ id }) => id === head);
  if (current && (current.openToday || isCloseToBest(current))) return current.id;
  const next =
    usable.find(({ openToday }) => openToday) ??
    considered.find((printer) => !isLeftOpen(printer) && isCloseToBest(printer));
  return (next ?? best).id;
}

interface Opening {
  rts: readonly SharedPrinter[];
  head: string | null;
  /** Documents in the queue. */
  waiting: number;
  avgPrintMs: number;
}

/** The printers that may print now. */
export function allowedRts({ rts, head, waiting, avgPrintMs }: Opening): Set<string> {
  const usable = rts.filter((printer) => printer.usable).sort(fewestClosuresFirst);
  const open = new Set(usable.filter(({ openToday }) => openToday).map(({ id }) => id));
  if (head !== null && rts.some(({ id }) => id === head)) open.add(head);
  for (const { id } of usable) {
    if (open.has(id)) continue;
    const atWork = usable.filter((printer) => open.has(printer.id)).length;
    if (atWork > 0 && (waiting * avgPrintMs) / atWork <= OPEN_NEXT_AFTER_MS) break;
    open.add(id);
  }
  return open;
}
