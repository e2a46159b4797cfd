import { type CommandLine, Refused } from './command-line';
import { ASK } from './status-answers';

/** For everything that prints nothing. */
export const READ_TIMEOUT_MS = 1500;

/** The tills of this make have their printer on one of these. */
const PORTS = [
  { path: '/dev/ttyHSL1', baud: 57_600 },
  { path: '/dev/ttyHS1', baud: 57_600 },
  { path: '/dev/ttymxc4', baud: 57_600 },
  { path: '/dev/ttyACM0', baud: 115_200 },
];

/** The port on which this till's printer once answered: it never moves. */
export interface PortMemory {
  port: (typeof PORTS)[number] | null;
}

/** Leaves the line open on the printer's port. */
export async function findPrinter(line: CommandLine, memory: PortMemory): Promise<void> {
  if (memory.port) {
    if (await answersOn(line, memory.port)) return;
    throw new Error('La stampante interna non risponde: è accesa?');
  }
  for (const port of PORTS) {
    if (!(await answersOn(line, port))) continue;
    memory.port = port;
    return;
  }
  throw new Error(
    'Porta interna della stampante non trovata: questa cassa non è una Custom Fusion, o non è l’hub della sede.',
  );
}

async function answersOn(line: CommandLine, { path, baud }: (typeof PORTS)[number]): Promise<boolean> {
  try {
    await line.open(path, baud);
  } catch {
    return false;
  }
  try {
    await line.send(ASK.model, { timeoutMs: READ_TIMEOUT_MS });
    return true;
  } catch (error) {
    // Whoever refuses in the printer's own way is the printer.
    if (error instanceof Refused) return true;
    await line.close().catch(() => {});
    return false;
  }
}
