import type { GraphqlExecutor } from '../../../src/api/graphql-executor';
import type { Cloud } from '../../cloud/cloud';
import { executorAs } from '../../cloud/executor-as';
import type { PrintJobRecord } from '../../cloud/orders/records';
import { printingTill } from '../../cloud/orders/receipts/request';

/** One till's way to the cloud. What is paid there while it is cut reaches the cloud later. */
export function createTillLine(cloud: Cloud) {
  const { state } = cloud;
  const { execute } = executorAs(cloud, 'marta');
  const unheard: PrintJobRecord[] = [];
  let isCut = false;

  /** The cloud gives the receipt to whoever prints it by now. */
  function hear(job: PrintJobRecord): void {
    const { paymentTerminalId = null } = job.message as { paymentTerminalId?: string };
    const terminalId = printingTill({ state }, job.locationId, paymentTerminalId)!;
    state.receipts.put({ ...state.receipts.get(job.id)!, terminalId });
    state.printJobs.put({ ...job, terminalId });
  }

  const executor: GraphqlExecutor = {
    async execute(...asked) {
      if (isCut) throw new TypeError('fetch failed');
      return execute(...asked);
    },
  };

  return {
    executor,
    isCut: () => isCut,
    setCut: (cut: boolean) => void (isCut = cut),
    /** The till is through again: what was paid there comes first. */
    tellPayments: () => unheard.splice(0).forEach(hear),

    /** A guest has paid here. */
    notePaid(job: PrintJobRecord): void {
      if (!isCut) return;
      state.printJobs.delete(job.id);
      unheard.push(job);
    },
  };
}
