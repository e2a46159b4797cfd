import { spawn } from 'node:child_process';
import { createInterface } from 'node:readline';
import { CLASSES } from './compile';

type Listener = (detail: never) => void;
type Settle = readonly [resolve: (answer: unknown) => void, reject: (error: Error) => void];

const SOON_READY = ['-XX:TieredStopAtLevel=1', '-XX:+UseSerialGC'];

const jvm = spawn('java', [...SOON_READY, '-cp', CLASSES, `-Djava.library.path=${CLASSES}`, 'NativeSide'], {
  stdio: ['pipe', 'pipe', 'inherit'],
});
process.once('exit', () => jvm.kill());
jvm.unref();

const listeners = new Map<string, Set<Listener>>();
const waiting = new Map<number, Settle>();
let calls = 0;

createInterface(jvm.stdout).on('line', (line) => {
  const [kind = '', json = ''] = line.split('\t');
  const detail = JSON.parse(json) as never;
  if (kind === 'resolved' || kind === 'rejected') {
    const [call, answer] = detail as [number, unknown];
    const [resolve, reject] = waiting.get(call)!;
    waiting.delete(call);
    if (kind === 'resolved') resolve(answer);
    else reject(new Error(String(answer)));
  } else for (const hear of listeners.get(kind) ?? []) hear(detail);
});

/** Settles for those calls that have an answer. */
function callNative(module: string, method: string, args: unknown[] = []): Promise<unknown> {
  calls += 1;
  const line = [calls, module, method, ...args.map((one) => (typeof one === 'string' ? encodeURIComponent(one) : one))];
  jvm.stdin.write(`${line.join('\t')}\n`);
  return new Promise((resolve, reject) => waiting.set(calls, [resolve, reject]));
}

/** How many threads the native side has at the moment. */
export const countThreads = () => callNative('threads', '') as Promise<number>;

const moduleNamed = (module: string) =>
  new Proxy(
    {},
    {
      get:
        (_, method: string) =>
        (...args: unknown[]) =>
          callNative(module, method, args),
    },
  );

/** What the till's Android half takes from React Native. */
export const NativeModules = {
  Sockets: moduleNamed('Sockets'),
  CustomSerial: moduleNamed('CustomSerial'),
  CustomerDisplay: moduleNamed('CustomerDisplay'),
  Neighbours: moduleNamed('Neighbours'),
  RNBluetoothClassic: {},
};

export const DeviceEventEmitter = {
  addListener(event: string, listener: Listener) {
    const all = listeners.get(event) ?? new Set();
    listeners.set(event, all.add(listener));
    return { remove: () => void all.delete(listener) };
  },
};
