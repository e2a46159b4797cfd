import { createServer, type Socket } from 'node:net';
import { lineReader } from '../../../src/platform/hands-free/line-reader';
import { listen, stopListening } from '../listen';

/** Each phone numbers its indicators as it likes. */
const INDICATORS = {
  android: ['call', 'callsetup', 'service', 'signal', 'roam', 'battchg', 'callheld'],
  others: ['service', 'call', 'callsetup', 'callheld', 'signal', 'roam', 'battchg'],
} as const;

export interface PhoneOptions {
  port?: number | null;
  name?: string;
  numbering?: keyof typeof INDICATORS;
  /** Between one ring and the next. */
  ringEveryMs?: number;
}

export interface Ringing {
  /** Empty when the caller hides it. */
  number: string;
  name?: string;
}

/** Somebody's mobile phone, as a hands-free set sees it. TCP stands for Bluetooth. */
export async function startPhone(options: PhoneOptions = {}) {
  const { port: wanted = null, name = 'Telefono', numbering = 'android', ringEveryMs = 3000 } = options;
  const indicators: readonly string[] = INDICATORS[numbering];
  const values: Record<string, number> = { service: 1, signal: 5, battchg: 5 };
  let set: Socket | null = null;
  /** What the hands-free set wants to hear of. */
  const wants = { indicators: false, callers: false };
  let ringing: { caller: Ringing; timer: NodeJS.Timeout } | null = null;
  let isAway = false;

  const say = (line: string) => void (set?.writable && set.write(`\r\n${line}\r\n`));

  function show(indicator: string, value: number): void {
    if ((values[indicator] ?? 0) === value) return;
    values[indicator] = value;
    if (wants.indicators) say(`+CIEV: ${indicators.indexOf(indicator) + 1},${value}`);
  }

  function ringOnce({ number, name: called }: Ringing): void {
    say('RING');
    if (wants.callers) say(`+CLIP: "${number}",129${called ? `,,,"${called}"` : ''}`);
  }

  function stopRinging(): void {
    clearInterval(ringing?.timer);
    ringing = null;
  }

  const ANSWERS: Partial<Record<string, () => string | void>> = {
    'AT+BRSF=4': () => '+BRSF: 0',
    'AT+CIND=?': () => `+CIND: ${indicators.map((one) => `("${one}",(0-5))`).join(',')}`,
    'AT+CIND?': () => `+CIND: ${indicators.map((one) => values[one] ?? 0).join(',')}`,
    'AT+CMER=3,0,0,1': () => void (wants.indicators = true),
    'AT+CLIP=1': () => void (wants.callers = true),
  };

  const server = createServer((socket) => {
    // A phone has one hands-free set at a time.
    if (set || isAway) return void socket.destroy();
    set = socket;
    const hear = lineReader((command) => {
      const answer = ANSWERS[command];
      const said = answer?.();
      if (said) say(said);
      say(answer ? 'OK' : 'ERROR');
    });
    socket.on('data', hear);
    socket.on('error', () => socket.destroy());
    socket.on('close', () => {
      set = null;
      Object.assign(wants, { indicators: false, callers: false });
    });
  });
  const port = await listen(server, wanted);

  return {
    name,
    address: `127.0.0.1:${port}`,
    isLinked: () => wants.callers,
    /** "Giulia chiama", for whoever looks at the phone. */
    state: () => (ringing ? 'squilla' : values.call ? 'in chiamata' : values.callsetup ? 'chiama' : 'libero'),
    ring(caller: Ringing): void {
      stopRinging();
      show('callsetup', 1);
      ringing = { caller, timer: setInterval(ringOnce, ringEveryMs, caller) };
      ringOnce(caller);
    },
    dial: () => show('callsetup', 2),
    /** At the other end too, when it was this phone that called. */
    answer(): void {
      stopRinging();
      show('call', 1);
      show('callsetup', 0);
    },
    /** Whoever does it, and whether or not anybody has answered. */
    hangUp(): void {
      stopRinging();
      show('call', 0);
      show('callsetup', 0);
    },
    setCoverage: (has: boolean) => show('service', Number(has)),
    /** Out of the till's reach, and back again. */
    setAway(away: boolean): void {
      isAway = away;
      if (away) set?.destroy();
    },
    async stop(): Promise<void> {
      stopRinging();
      await stopListening(server, () => set?.destroy());
    },
  };
}

export type Phone = Awaited<ReturnType<typeof startPhone>>;
