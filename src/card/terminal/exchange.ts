/*
 * Carries one request to a terminal over a new connection and turns all that comes back into a
 * single result. runExchange checks the address and connects; an Exchange then writes the request
 * and lets incoming bytes, timers and the abort signal compete for the outcome. Whichever comes
 * first goes through record, which lingers briefly before closing, and the closed connection leads
 * to deliver, which resolves the promise. An abort with staysOpen answers the caller early and
 * leaves the same machinery running for a late result.
 */
import { log } from '../../platform/log';
import type { CardTerminalConnection, CardTerminalDeps } from './connect-over-tcp';
import type { CardExchangeResult, ExchangeFailure, ExchangePlan, ExchangeStage } from './exchange-plan';
import { FrameReader, type ReaderEvent } from './protocol/frame-reader';
import { ACK_FRAME, buildFrame, NAK_FRAME } from './protocol/framing';

/**
 * How long the connection stays up after an outcome; an answer arriving meanwhile still replaces a
 * failure.
 */
const CLOSE_LINGER_MS = 250;
/** Far more than a terminal says about one payment, with both receipts. Whoever goes on is cut off. */
const MAX_HEARD_BYTES = 64 * 1024;
const MAX_HEARD_EVENTS = 500;
/** A terminal at work shows that it is awake, and a frame that was too long comes as so many single bytes. */
const SAYS_NOTHING: ReadonlySet<ReaderEvent['kind']> = new Set(['keepalive', 'stray']);
const PIECE_BYTES = 1024;
const ACK_TIMEOUT_MIN_MS = 5000;
const ACK_TIMEOUT_MAX_MS = 15_000;

/**
 * A sixth of the total, held between the two limits: 90,000 gives 15,000, while 10,000 gives 1667
 * and is raised to 5000.
 */
const ackTimeoutFor = (totalMs: number) =>
  Math.min(Math.max(Math.round(totalMs / 6), ACK_TIMEOUT_MIN_MS), ACK_TIMEOUT_MAX_MS);

const failed = (reason: ExchangeFailure) => ({ kind: 'failed', reason }) as const;

/** One request and its answer, on a connection of its own. The request is never sent twice. */
export async function runExchange<Value>(
  deps: CardTerminalDeps,
  plan: ExchangePlan<Value>,
): Promise<CardExchangeResult<Value>> {
  const { label, ip, port, signal } = plan;
  const address = `${ip}:${port}`;
  if (!ip?.trim() || !Number.isInteger(port) || port! <= 0) {
    log.warn(`carta: ${label} senza apparecchio configurato`, address);
    return failed('unreachable');
  }
  if (signal?.aborted) return failed('aborted');
  let connection;
  try {
    connection = await deps.connect(ip, port!, plan.connectTimeoutMs);
  } catch (error) {
    log.warn(`carta: ${label}, connessione non riuscita`, address, (error as Error).message);
    return failed('unreachable');
  }
  return new Promise((resolve) => new Exchange(connection, plan, deps.now, resolve).begin());
}

type Timer = ReturnType<typeof setTimeout>;

/**
 * Two fields mark the end: outcome is set when the result is decided, delivered when the caller is
 * told. Between them the connection closes, and a failure may still give way to an answer.
 */
class Exchange<Value> {
  private readonly connection: CardTerminalConnection;
  private readonly plan: ExchangePlan<Value>;
  private readonly address: string;
  private readonly now: () => number;
  private readonly startedAt: number;
  private readonly reader = new FrameReader();
  /**
   * Replaced in leaveOpen, so the final result goes to whoever holds the open line instead of the
   * first caller.
   */
  private resolve: (result: CardExchangeResult<Value>) => void;
  private tellStage: (stage: ExchangeStage) => void;
  private outcome: CardExchangeResult<Value> | null = null;
  private delivered = false;
  /**
   * True once the request is written, when an abort can no longer take it back.
   */
  private asked = false;
  private heardBytes = 0;
  private heardEvents = 0;
  private isCutOff = false;
  private hasStrayed = false;
  private acknowledged = false;
  private unreadable = false;
  private ackTimer: Timer | undefined;
  private totalTimer: Timer | undefined;
  private closeTimer: Timer | undefined;

  constructor(
    connection: CardTerminalConnection,
    plan: ExchangePlan<Value>,
    now: () => number,
    resolve: (result: CardExchangeResult<Value>) => void,
  ) {
    this.connection = connection;
    this.plan = plan;
    this.address = `${plan.ip}:${plan.port}`;
    this.now = now;
    this.startedAt = now();
    this.resolve = resolve;
    this.tellStage = (stage) => plan.onState?.(stage);
  }

  begin(): void {
    const { connection, plan } = this;
    connection.onData((bytes) => this.receive(bytes));
    connection.onClose((error) => this.ended(error));
    // The signal isn't listened to while connecting, so an abort from that time is caught here.
    if (plan.signal?.aborted) return this.record(failed('aborted'));
    plan.signal?.addEventListener('abort', this.abort);
    try {
      // The stage is told before the write, so a callback that throws or aborts leaves the
      // terminal without a request.
      this.tellStage('sent');
    } catch (error) {
      this.error('la richiesta non è partita', error);
      this.record(failed('aborted'));
    }
    // Whoever was told may have stopped it.
    if (this.outcome) return;
    try {
      connection.write(buildFrame(plan.payload));
    } catch (error) {
      this.warn('scrittura non riuscita', (error as Error).message);
      return this.record(failed('connection_lost'));
    }
    this.asked = true;
    this.ackTimer = setTimeout(() => this.noAcknowledgement(), ackTimeoutFor(plan.totalTimeoutMs));
    this.totalTimer = setTimeout(() => this.noOutcome(), plan.totalTimeoutMs);
  }

  private receive(bytes: Uint8Array): void {
    if (this.delivered || this.isCutOff) return;
    // Small pieces let the limits be checked along the way: a burst of 1 MiB is dropped soon after
    // 64 KiB, yet an answer early in it is heard first.
    for (let at = 0; at < bytes.length; at += PIECE_BYTES) {
      const piece = bytes.subarray(at, at + PIECE_BYTES);
      this.heardBytes += piece.length;
      const events = this.reader.push(piece);
      this.heardEvents += events.filter(({ kind }) => !SAYS_NOTHING.has(kind)).length;
      for (const event of events) this.hear(event);
      if (this.heardBytes > MAX_HEARD_BYTES || this.heardEvents > MAX_HEARD_EVENTS) return this.cutOff();
    }
  }

  /** An answer that came before all the noise stands. */
  private cutOff(): void {
    this.isCutOff = true;
    this.warn('il terminale non smette di parlare: linea chiusa');
    this.record(failed('unreadable_response'));
    clearTimeout(this.closeTimer);
    this.close();
  }

  private hear(event: ReaderEvent): void {
    switch (event.kind) {
      case 'ack':
        return this.acknowledge();
      case 'nak':
        return this.warn('il terminale ha risposto NAK');
      case 'display':
        return this.info(`display «${event.text.trim()}»`);
      case 'stray':
        return this.strayed(event.byte);
      case 'frame':
        // A frame with a bad LRC isn't parsed; the NAK goes out and the waiting continues.
        return event.lrcOk ? this.read(event.payload) : this.refuse();
    }
  }

  /** The first byte that fits nowhere tells as much as all that follow. */
  private strayed(byte: number): void {
    if (!this.hasStrayed) this.info(`byte fuori frame 0x${byte.toString(16)}`);
    this.hasStrayed = true;
  }

  private acknowledge(): void {
    if (this.acknowledged) return;
    this.acknowledged = true;
    clearTimeout(this.ackTimer);
    // The request is already with the terminal, so a callback that fails here is logged and the
    // exchange goes on.
    try {
      this.tellStage('awaiting_result');
    } catch (error) {
      this.error('presa in carico non registrata', error);
    }
  }

  private refuse(): void {
    this.warn('LRC non valido');
    this.reply(NAK_FRAME);
  }

  private read(payload: Uint8Array): void {
    // The ACK confirms receipt, not meaning: it goes out even for a frame that parse turns down.
    this.reply(ACK_FRAME);
    const value = this.plan.parse(payload);
    if (value === null) {
      // The waiting goes on; this flag decides which failure noOutcome reports.
      this.unreadable = true;
      return this.info('frame valido che non è la risposta attesa');
    }
    this.info('esito ricevuto', { afterMs: this.now() - this.startedAt });
    this.record({ kind: 'result', value });
  }

  /**
   * A failed reply must not lose an answer that has arrived, so the error stops here.
   */
  private reply(frame: Uint8Array): void {
    try {
      this.connection.write(frame);
    } catch (error) {
      this.warn('scrittura non riuscita', (error as Error).message);
    }
  }

  private noAcknowledgement(): void {
    // Any byte counts, even a stray one; from here on totalTimer sets the limit.
    if (this.heardBytes > 0) return this.info('nessun ACK ma il terminale parla: si aspetta l’esito');
    this.warn('nessuna risposta entro il tempo dell’ACK');
    this.record(failed('no_answer'));
  }

  private noOutcome(): void {
    this.warn('nessun esito entro il tempo massimo');
    this.record(failed(this.unreadable ? 'unreadable_response' : 'no_answer'));
  }

  /**
   * An arrow field keeps this bound and gives removeEventListener the same function that was
   * added.
   */
  private readonly abort = (): void => {
    if (this.asked && !this.outcome && this.plan.staysOpen) this.leaveOpen();
    else this.record(failed('aborted'));
  };

  /** Whoever waited has their answer; the exchange itself goes on until its time is over. */
  private leaveOpen(): void {
    const tellAborted = this.resolve;
    const answer = new Promise<Value | null>((resolve) => {
      this.resolve = (result) => resolve(result.kind === 'result' ? result.value : null);
    });
    // The caller has its answer and hears of no further stages; with ackTimer gone too, silence
    // may last until totalTimer.
    this.tellStage = () => {};
    clearTimeout(this.ackTimer);
    const close = () => this.record(failed('aborted'));
    tellAborted({ ...failed('aborted'), openLine: { answer, close } });
  }

  /** The first outcome stands, but an answer that comes before anybody was told is worth more than a failure. */
  private record(outcome: CardExchangeResult<Value>): void {
    if (this.outcome) {
      // If time runs out at 90,000 ms and the answer comes at 90,100, the result replaces the
      // failure; a later failure replaces nothing.
      if (this.outcome.kind === 'failed' && outcome.kind === 'result') this.outcome = outcome;
      return;
    }
    this.outcome = outcome;
    clearTimeout(this.ackTimer);
    clearTimeout(this.totalTimer);
    this.closeTimer = setTimeout(() => this.close(), CLOSE_LINGER_MS);
  }

  private close(): void {
    try {
      this.connection.close();
    } catch (error) {
      this.info('chiusura su un socket già chiuso', (error as Error).message);
      // When close throws, no onClose may follow, so the result is delivered here.
      this.deliver();
    }
  }

  private ended(error: Error | null): void {
    if (!this.outcome) this.warn('il socket si è chiuso senza esito', error?.message ?? null);
    // Closing after an outcome is the normal end; without one the connection was lost.
    this.outcome ??= failed('connection_lost');
    this.deliver();
  }

  private deliver(): void {
    if (this.delivered) return;
    this.delivered = true;
    for (const timer of [this.ackTimer, this.totalTimer, this.closeTimer]) clearTimeout(timer);
    this.plan.signal?.removeEventListener('abort', this.abort);
    this.resolve(this.outcome!);
  }

  private readonly info = (what: string, ...facts: unknown[]) =>
    log.info(`carta: ${this.plan.label}, ${what}`, this.address, ...facts);
  private readonly warn = (what: string, ...facts: unknown[]) =>
    log.warn(`carta: ${this.plan.label}, ${what}`, this.address, ...facts);
  private readonly error = (what: string, error: unknown) =>
    log.error(`carta: ${this.plan.label}, ${what}`, this.address, error);
}
