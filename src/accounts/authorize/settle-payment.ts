import { withSigner } from '../../sync/outbox/queue/enqueue';
import { authorize } from './authorize';

/**
 * Does something about money that nobody is sure of, once somebody who may take money answers for it: whoever is asked may be
 * a waiter, at what is a handheld by now.
 */
export async function settlePayment(deed: () => void): Promise<void> {
  const signer = await authorize({ gesture: 'settlePayment' });
  if (signer !== null) withSigner(signer, deed);
}
