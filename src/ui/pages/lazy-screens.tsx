import { useEffect, type ComponentType } from 'react';
import { log } from '../../platform/log';
import { Observed } from '../../platform/observed';
import { useObserved } from '../kit/observed';
import { Screen } from '../kit/surfaces/screen';
import { LoadingState } from '../remote/read-states';
import type { PosScreens } from '../routes/pos-screens';
import { StateBlock } from './state-block';

const codes: Code[] = [];

/** Screens whose code is loaded once, all together, when the first of them opens. */
export function lazyScreens<Loaded extends PosScreens, Name extends keyof Loaded & string>(
  read: () => Promise<Loaded>,
  ...names: Name[]
): Pick<Loaded, Name> {
  const code = new Code(read);
  codes.push(code);
  const screenOf = (name: string) => (props: object) => <LazyScreen code={code} name={name} own={props} />;
  return Object.fromEntries(names.map((name) => [name, screenOf(name)])) as Pick<Loaded, Name>;
}

/** Loads what hasn't been opened yet; `mayGoOn` is asked before each part. */
export async function loadAllScreens(mayGoOn: () => Promise<boolean>): Promise<void> {
  for (const code of codes) if (!(await mayGoOn()) || !(await code.load())) return;
}

class Code {
  readonly state = new Observed<PosScreens | 'loading' | 'failed'>('loading');
  private readonly read: () => Promise<PosScreens>;
  private loading: Promise<boolean> | null = null;

  constructor(read: () => Promise<PosScreens>) {
    this.read = read;
  }

  /** Answers whether the screens are there. What has failed is tried again by the next who asks. */
  readonly load = (): Promise<boolean> => (this.loading ??= this.begin());

  private async begin(): Promise<boolean> {
    if (this.state.get() === 'failed') this.state.set('loading');
    try {
      this.state.set(await this.read());
      return true;
    } catch (error) {
      log.warn('pagina non caricata', error);
      this.loading = null;
      this.state.set('failed');
      return false;
    }
  }
}

function LazyScreen({ code, name, own }: { code: Code; name: string; own: object }) {
  const state = useObserved(code.state);
  useEffect(() => void code.load(), [code]);
  if (typeof state === 'object') {
    const Page = state[name as keyof PosScreens] as ComponentType<object>;
    return <Page {...own} />;
  }
  return (
    <Screen belowBar>
      {state === 'loading' ? (
        <LoadingState />
      ) : (
        <StateBlock
          icon="cloud-off"
          title="Non riesco ad aprire questa pagina"
          text="Controlla la rete, e riprova."
          onRetry={() => void code.load()}
        />
      )}
    </Screen>
  );
}
