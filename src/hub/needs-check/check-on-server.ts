import { graphqlExecutor } from '../../api/execute-graphql';
import { PosReceiptServerStateDocument, receiptsAmong } from '../../api/operations/customers/documents';
import { messageOf } from '../../domain/message-of';
import { hubService } from '../../links/hub/hub';
import { log } from '../../platform/log';
import { closeIfServerIssued, type IssuedDocument } from '../../print/receipts/paper-check/issued-in-cloud';

/** Null while somebody has to look at the paper. */
export async function checkNeedsCheckOnServer(entryId: string): Promise<IssuedDocument | null> {
  const hub = hubService.getHubDeps();
  if (!hub) return null;
  const { ledger, locationId } = hub;
  return closeIfServerIssued({
    entryId,
    ledger: {
      needsCheck: () => [...ledger.needsCheck(), ...ledger.failed()],
      markRecordedOnServer: ledger.markRecordedOnServer,
    },
    query: async (paymentId) =>
      receiptsAmong(await graphqlExecutor.execute(PosReceiptServerStateDocument, { paymentId, locationId })),
    onError: (error) => log.warn('hub: stato dello scontrino dal server non letto', messageOf(error)),
  });
}
