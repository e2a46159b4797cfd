import { apiEnvironment } from '../../../accounts/session/env';
import { log } from '../../../platform/log';
import type { ClosureAnswer, RtClosure } from '../../../print/closure/create-closure';
import type { HubDeps } from '../hub-deps';
import { done, refused, type HubCommandOutcome } from './command-outcome';

/** For the closure of the fiscal day. A command of the test cloud must never close a real one. */
const runClosure =
  (work: (closure: RtClosure, hub: HubDeps) => ClosureAnswer | Promise<ClosureAnswer>) =>
  async (hub: HubDeps, { env }: { env: string }): Promise<HubCommandOutcome> => {
    const environment = apiEnvironment();
    if (env !== environment) {
      log.warn('comando di chiusura per un altro ambiente, ignorato', env, environment);
      return refused(`comando per l’ambiente «${env}», questo hub è su «${environment}»`);
    }
    const { closure } = hub;
    if (!closure) return refused('chiusura automatica non attiva su questa cassa');
    const answer = await work(closure, hub);
    return answer.ok ? done() : refused(answer.error || 'non riuscito');
  };

export const CLOSURE_COMMANDS = {
  reconcile_now: runClosure((closure) => closure.reconcileNow()),
  force_z: runClosure((closure, { fiscalPrinters, dayCloseObstacle }) => {
    const [obstacle] = fiscalPrinters.flatMap(({ id }) => dayCloseObstacle(id) ?? []);
    return obstacle === undefined ? closure.forceZ() : { ok: false, error: obstacle };
  }),
  release_block: runClosure((closure) => closure.releaseBlock()),
};
