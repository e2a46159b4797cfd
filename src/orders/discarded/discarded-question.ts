import { type GraphqlExecutor, GraphqlRequestError } from '../../api/graphql-executor';
import { messageOf } from '../../domain/message-of';
import { log } from '../../platform/log';
import { Observed } from '../../platform/observed';
import { readDiscardedOrders, type DiscardedOrders, type PasswordGate } from './read-discarded-orders';

/** Whose password is asked for; null while they are still being chosen. */
export interface AskedPassword {
  userId: string | null;
  isChecking: boolean;
  /** Why the last one didn't open anything. */
  refusal: string | null;
}

type Stage = { asked: AskedPassword; found: null } | { asked: null; found: DiscardedOrders | null };

const CLOSED: Stage = { asked: null, found: null };

const REFUSALS = {
  wrong: 'Password sbagliata.',
  unavailable: 'Serve la rete per vedere gli ordini scartati.',
} as const;

const READ_FAILURES: Readonly<Record<string, string>> = {
  PERMISSION_DENIED: 'Questo account non ha il permesso «Vedi ordini scartati».',
  REAUTH_REQUIRED: 'Il server non ha accettato la password: riprova.',
};

/** The discarded orders, which somebody has to open with their password each time they are looked at. */
export class DiscardedQuestion {
  readonly stage = new Observed<Stage>(CLOSED);
  private readonly gate: PasswordGate;
  private readonly cloud: GraphqlExecutor;
  private readonly locationId: string;

  constructor(gate: PasswordGate, cloud: GraphqlExecutor, locationId: string) {
    this.gate = gate;
    this.cloud = cloud;
    this.locationId = locationId;
  }

  readonly close = (): void => this.stage.set(CLOSED);

  readonly ask = (userId: string | null): void =>
    this.stage.set({ asked: { userId, isChecking: false, refusal: null }, found: null });

  readonly submit = async (password: string): Promise<void> => {
    const { asked } = this.stage.get();
    if (!asked?.userId || asked.isChecking || password === '') return;
    const own: Stage = { asked: { ...asked, isChecking: true, refusal: null }, found: null };
    this.stage.set(own);
    const answer = await this.read(asked.userId, password);
    // By now the question may be withdrawn, or put to somebody else: a late answer opens nothing to them.
    if (this.stage.get() !== own) return;
    this.stage.set(
      typeof answer === 'string'
        ? { asked: { ...asked, refusal: answer }, found: null }
        : { asked: null, found: answer },
    );
  };

  private async read(userId: string, password: string): Promise<DiscardedOrders | string> {
    try {
      const answer = await readDiscardedOrders(this.gate, this.cloud, {
        userId,
        password,
        locationId: this.locationId,
      });
      return answer.kind === 'ok' ? answer : REFUSALS[answer.kind];
    } catch (error) {
      log.warn('ordini: lettura degli scartati non riuscita', messageOf(error));
      const code = error instanceof GraphqlRequestError ? error.code : undefined;
      return READ_FAILURES[code ?? ''] ?? 'Lettura non riuscita: serve la rete. Riprova.';
    }
  }
}
