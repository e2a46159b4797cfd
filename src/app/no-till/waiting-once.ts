import type { GraphqlExecutor } from '../../api/graphql-executor';
import { startBudget } from '../session/steps/within-budget';

const LATE = Symbol('late');

/** Asks the cloud several things in a row, and waits for one that says nothing only once: what follows fails at once. */
export function waitingOnce<Executor extends GraphqlExecutor>(executor: Executor): Executor {
  let isSilent = false;
  const execute: GraphqlExecutor['execute'] = async (...question) => {
    const answer = isSilent
      ? LATE
      : await Promise.race([executor.execute(...question), startBudget().then(() => LATE)]);
    if (answer !== LATE) return answer as Exclude<typeof answer, symbol>;
    isSilent = true;
    throw new Error('il server non ha risposto in tempo');
  };
  return { ...executor, execute };
}
