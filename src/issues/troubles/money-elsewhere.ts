import type { GraphqlExecutor } from '../../api/graphql-executor';
import { PosDeviceIssueListDocument, type DeviceIssueReport } from '../../api/operations/tills/device-issues';
import { eachOnce } from '../../domain/troubles/trouble';
import { troubleBoard } from '../../links/troubles/trouble-board';
import type { LocalDb } from '../../store/local-db';
import { isReportedHere } from '../collect-issues';
import { paymentTroubles } from './payment-troubles';

/** Money that may have been taken at another device and be asked for again here, by what the cloud has of the location. */
export function hearMoneyElsewhere(db: LocalDb, issues: readonly DeviceIssueReport[]): void {
  const moneyElsewhere = paymentTroubles(
    db,
    issues.filter(({ id }) => !isReportedHere(db, id)),
  );
  // Whoever has just opened the order may take its money in the next second.
  const known = eachOnce([...moneyElsewhere, ...troubleBoard().get().known]);
  troubleBoard().patch({ moneyElsewhere, known });
}

export async function learnMoneyElsewhere(executor: GraphqlExecutor, db: LocalDb, locationId: string): Promise<void> {
  const { deviceIssues } = await executor.execute(PosDeviceIssueListDocument, { locationId, terminalId: null });
  hearMoneyElsewhere(db, deviceIssues);
}
