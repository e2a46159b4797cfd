/*
 * Keeps a line of sheets for each printer and sends them one at a time, trying again after
 * failures that may pass. Enqueueing finds or makes the printer's lane and starts its loop unless
 * that is already running; the loop sends the first sheet, reports events and sleeps for as long
 * as the outcome asks. A sheet stays first until it is printed or given up, so order holds within
 * a printer. Pausing and stopping only set flags that the loops read before each send. The lanes
 * live in memory only.
 */
import { messageOf } from '../../domain/message-of';
import { log } from '../../platform/log';
import type { PrinterSendFailure, PrinterSendResult } from '../../printers/transports/printer-send-result';
import type { DeviceJob, DeviceJobQueue } from './device-job';

export const INTER_JOB_DELAY_MS = 500;
export const RETRY_BASE_DELAY_MS = 5000;
export const RETRY_MAX_DELAY_MS = 30_000;

/** Another try would end the same way. */
const PERMANENT: ReadonlySet<PrinterSendFailure> = new Set([
  'unsupported_connection',
  'permission_denied',
  'no_printer',
  'too_old',
]);

interface SheetTry {
  job: DeviceJob;
  attempt: number;
}

interface FailedTry extends SheetTry {
  reason: PrinterSendFailure;
  detail?: string;
}

export type DeviceQueueEvent =
  | ({ type: 'started' } & SheetTry)
  | { type: 'completed'; job: DeviceJob }
  | ({ type: 'retrying'; nextAttemptInMs: number } & FailedTry)
  /** Given up. After "sent_unconfirmed" the sheet may be on paper all the same. */
  | ({ type: 'failed' } & FailedTry);

export interface PrinterLaneView {
  printerId: string;
  name: string;
  /** The sheet in hand counts. */
  pending: number;
  lastOutcome: 'unknown' | 'ok' | 'failed';
  lastReason: PrinterSendFailure | null;
}

export interface PrintQueue extends DeviceJobQueue {
  /** Lets the sends under way finish. */
  pause(): void;
  /**
   * A lane still waiting out a failure isn't hurried: its loop is running, so it goes on when the
   * wait ends.
   */
  resume(): void;
  /** For good. */
  stop(): void;
  /**
   * `running` counts lanes, also those that rest between two sends; `pending` counts sheets, the
   * one in hand included.
   */
  status(): { running: number; pending: number; paused: boolean };
  printers(): PrinterLaneView[];
  /** The jobs of the ledger with sheets on a printer that doesn't take them. */
  heldUp(): ReadonlyMap<string, HeldUp>;
}

export interface HeldUp {
  /** What the printer answered last. */
  reason: PrinterSendFailure;
  /** Its name. */
  printer: string;
}

interface PrintQueueOptions {
  /**
   * `mayBeOnPaper` is true once an earlier send of the same sheet ended as "sent_unconfirmed". A
   * rejection counts as "write_failed" and is tried again.
   */
  send(job: DeviceJob, mayBeOnPaper: boolean): Promise<PrinterSendResult>;
  sleep(ms: number): Promise<void>;
  onEvent(event: DeviceQueueEvent): void;
}

interface Lane extends Omit<PrinterLaneView, 'pending'> {
  jobs: DeviceJob[];
  isRunning: boolean;
  /** Of the sheet in hand. */
  attempts: number;
  /** A send of the sheet in hand ended without anybody knowing whether it came out. */
  mayBeOnPaper: boolean;
}

/** The ticket printers side by side, each with one sheet at a time: a printer that is off holds up no other. */
export function createPrintQueue({ send, sleep, onEvent }: PrintQueueOptions): PrintQueue {
  const lanes = new Map<string, Lane>();
  let paused = false;
  let stopped = false;

  const hasWork = (lane: Lane) => lane.jobs.length > 0 && !paused && !stopped;

  async function run(lane: Lane): Promise<void> {
    if (lane.isRunning) return;
    // No await stands between the check and this line, so two calls can't both start a loop and
    // send the same sheet twice.
    lane.isRunning = true;
    try {
      // Asked again after each sleep: a pause or stop during the wait keeps the next sheet from
      // going out.
      while (hasWork(lane)) {
        const pause = await sendFirst(lane);
        if (pause > 0) await sleep(pause);
      }
    } finally {
      lane.isRunning = false;
    }
  }

  /** Answers how long the lane rests before its next send. */
  async function sendFirst(lane: Lane): Promise<number> {
    const job = lane.jobs[0]!;
    const attempt = ++lane.attempts;
    tell({ type: 'started', job, attempt });
    const answer = await answerOf(job, lane.mayBeOnPaper);
    lane.lastOutcome = answer.ok ? 'ok' : 'failed';
    lane.lastReason = answer.ok ? null : answer.reason;
    if (answer.ok) {
      dropFirst(lane);
      tell({ type: 'completed', job });
      return lane.jobs.length > 0 ? INTER_JOB_DELAY_MS : 0;
    }
    const { reason, detail } = answer;
    const failed = { job, attempt, reason, ...(detail !== undefined && { detail }) };
    const isLost = reason === 'sent_unconfirmed';
    // One unconfirmed send is tried again, but a second one ends the sheet, even with other
    // failures in between: more tries could mean more copies on paper.
    if (PERMANENT.has(reason) || (isLost && lane.mayBeOnPaper)) {
      dropFirst(lane);
      tell({ type: 'failed', ...failed });
      return 0;
    }
    lane.mayBeOnPaper ||= isLost;
    // Attempt 1 waits 5000 ms, 2 waits 10,000 and 3 waits 20,000; attempt 4 would give 40,000 and
    // is cut to 30,000.
    const nextAttemptInMs = Math.min(RETRY_MAX_DELAY_MS, RETRY_BASE_DELAY_MS * 2 ** (attempt - 1));
    tell({ type: 'retrying', ...failed, nextAttemptInMs });
    return nextAttemptInMs;
  }

  async function answerOf(job: DeviceJob, mayBeOnPaper: boolean): Promise<PrinterSendResult> {
    try {
      return await send(job, mayBeOnPaper);
    } catch (error) {
      return { ok: false, reason: 'write_failed', detail: messageOf(error) };
    }
  }

  // A listener that throws must not end the loop: the sheets behind would then wait until the next
  // enqueue or resume.
  function tell(event: DeviceQueueEvent): void {
    try {
      onEvent(event);
    } catch (error) {
      log.error('coda di stampa: listener in errore', messageOf(error));
    }
  }

  return {
    enqueue(job) {
      const { id: printerId, name } = job.printer;
      const lane = lanes.get(printerId) ?? newLane(printerId);
      lanes.set(printerId, lane);
      lane.name = name;
      lane.jobs.push(job);
      void run(lane);
    },
    pause: () => void (paused = true),
    resume() {
      paused = false;
      for (const lane of lanes.values()) void run(lane);
    },
    stop: () => void (stopped = true),
    status() {
      const all = [...lanes.values()];
      return {
        running: all.filter((lane) => lane.isRunning).length,
        pending: all.reduce((sheets, lane) => sheets + lane.jobs.length, 0),
        paused,
      };
    },
    printers: () =>
      Array.from(lanes.values(), ({ printerId, name, jobs, lastOutcome, lastReason }) => ({
        printerId,
        name,
        pending: jobs.length,
        lastOutcome,
        lastReason,
      })),
    // The last reason of a lane goes to each ledger job waiting in it, also those not tried yet,
    // and a good answer clears it. A job held up on two printers shows the one whose lane was made
    // later.
    heldUp: () =>
      new Map(
        Array.from(lanes.values()).flatMap(({ jobs, lastReason: reason, name: printer }) =>
          jobs.flatMap(({ ledgerId }) => (ledgerId && reason ? [[ledgerId, { reason, printer }] as const] : [])),
        ),
      ),
  };
}

const newLane = (printerId: string): Lane => ({
  printerId,
  name: '',
  jobs: [],
  isRunning: false,
  attempts: 0,
  mayBeOnPaper: false,
  lastOutcome: 'unknown',
  lastReason: null,
});

/**
 * Tries and doubt belong to the sheet that leaves; kept, they would lengthen the next one's waits
 * and give it up at its first unconfirmed send.
 */
function dropFirst(lane: Lane): void {
  lane.jobs.shift();
  lane.attempts = 0;
  lane.mayBeOnPaper = false;
}
