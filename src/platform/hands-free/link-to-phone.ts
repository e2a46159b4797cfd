import type { HandsFree } from './hands-free';
import { lineReader } from './line-reader';

export interface PhoneCaller {
  number: string;
  /** From the phone's own contacts; empty when it has none. */
  name: string;
}

export interface PhoneNews {
  /** "+CIEV: 2,1": a call is always 2 and its setup always 3, whatever numbers the phone has for them. */
  indicator(line: string): void;
  /** Once a call, though the phone repeats it with every ring. */
  calling(caller: PhoneCaller): void;
  lost(): void;
}

export interface PhoneLink {
  close(): Promise<void>;
}

const ANSWER_LIMIT_MS = 10_000;
/** Of all that a hands-free set can do, the till only shows who is calling. */
const SHOWS_CALLERS = 4;
const CALL = 2;
const CALL_SETUP = 3;
const INDICATORS = new Map([
  ['call', CALL],
  ['callsetup', CALL_SETUP],
]);

interface Question {
  said: string[];
  done(refusal?: Error): void;
}

/** Makes the till the hands-free set of a phone. Resolves when the phone will tell of its calls. */
export async function linkToPhone(openPipe: HandsFree['openPipe'], address: string, on: PhoneNews): Promise<PhoneLink> {
  let question: Question | null = null;
  let isLinked = false;
  /** The number that each indicator of this phone has for the till. */
  let numbers: (number | undefined)[] = [];
  let announced: string | null = null;

  function tell(number: number | undefined, value: string | undefined): void {
    if (number === undefined) return;
    if (number === CALL_SETUP && value === '0') announced = null;
    on.indicator(`+CIEV: ${number},${value}`);
  }

  function hear(line: string): void {
    const indicator = /^\+CIEV: *(\d+), *(\d+)/.exec(line);
    const caller = readCaller(line);
    if (indicator) tell(numbers[Number(indicator[1]) - 1], indicator[2]);
    else if (caller) {
      if (caller.number !== announced) on.calling(caller);
      announced = caller.number;
    } else if (line === 'OK') question?.done();
    else if (/^(\+CME )?ERROR/.test(line)) question?.done(new Error(`il telefono risponde «${line}»`));
    else question?.said.push(line);
  }

  const pipe = await openPipe(address, {
    received: lineReader(hear),
    closed() {
      question?.done(new Error('il telefono ha chiuso il collegamento'));
      if (isLinked) on.lost();
      isLinked = false;
    },
  });

  const ask = (command: string) =>
    new Promise<string>((resolve, reject) => {
      const said: string[] = [];
      const limit = setTimeout(() => question?.done(new Error(`nessuna risposta a ${command}`)), ANSWER_LIMIT_MS);
      question = {
        said,
        done(refusal) {
          clearTimeout(limit);
          question = null;
          if (refusal) reject(refusal);
          else resolve(said.join('\n'));
        },
      };
      pipe.write(new TextEncoder().encode(`${command}\r`));
    });

  try {
    await ask(`AT+BRSF=${SHOWS_CALLERS}`);
    numbers = readIndicators(await ask('AT+CIND=?'));
    const values = readValues(await ask('AT+CIND?'));
    // What has become of a call while the phone was out of reach: a setup that is over may have led to one.
    for (const number of [CALL, CALL_SETUP]) tell(number, values[numbers.indexOf(number)]);
    await ask('AT+CMER=3,0,0,1');
    await ask('AT+CLIP=1');
    isLinked = true;
    return {
      close() {
        isLinked = false;
        return pipe.close();
      },
    };
  } catch (error) {
    await pipe.close();
    throw error;
  }
}

/** `+CIND: ("service",(0,1)),("call",(0,1)),("callsetup",(0-3))`: each phone has an order of its own. */
function readIndicators(answer: string): (number | undefined)[] {
  const numbers = Array.from(answer.matchAll(/\("(\w+)"/g), ([, name]) => INDICATORS.get(name!));
  if (numbers.filter(Boolean).length < INDICATORS.size) throw new Error('il telefono non dice delle sue chiamate');
  return numbers;
}

const readValues = (answer: string): string[] => answer.replace(/^\+CIND: */, '').split(/, */);

/** `+CLIP: "3471234501",129,,,"Giulia"`. */
function readCaller(line: string): PhoneCaller | null {
  const caller = /^\+CLIP: *"([^"]*)"(?:(?:,[^,]*){3}, *"([^"]*)")?/.exec(line);
  return caller && { number: caller[1]!, name: caller[2] ?? '' };
}
