import type { CloudContext } from '../context';
import type { DeviceIssueAnswer, DeviceIssueLane, DeviceIssueRecord } from './records';

interface OfTill {
  locationId: string;
  terminalId?: string | null;
}

export const openIssues = ({ state }: CloudContext, { locationId, terminalId }: OfTill): DeviceIssueRecord[] =>
  state.deviceIssues
    .where('locationId', locationId)
    .filter((issue) => issue.settledAt === null && (terminalId == null || issue.terminalId === terminalId));

type ReportedIssue = Pick<DeviceIssueRecord, 'code' | 'id' | 'kind' | 'occurredAt' | 'params'>;

export function reportIssues(
  { locationId, terminalId = null, issues }: OfTill & { issues: ReportedIssue[] },
  { state }: CloudContext,
): boolean {
  const fresh = { locationId, terminalId, settledAt: null, request: null, lastAnswer: null, lane: null };
  for (const issue of issues) state.deviceIssues.put({ ...fresh, ...state.deviceIssues.get(issue.id), ...issue });
  return true;
}

export function settleIssues({ ids, ...till }: OfTill & { ids: string[] }, context: CloudContext): boolean {
  const settledAt = context.nextInstant();
  for (const issue of openIssues(context, till)) {
    if (ids.includes(issue.id)) context.state.deviceIssues.put({ ...issue, settledAt, request: null });
  }
  return true;
}

/** False for a request that the back office has withdrawn or replaced in the meantime. */
export function answerRequest(
  { id, locationId, terminalId, ...answer }: OfTill & { id: string } & DeviceIssueAnswer,
  context: CloudContext,
): boolean {
  const issue = openIssues(context, { locationId, terminalId }).find((open) => open.id === id);
  if (issue?.request?.id !== answer.requestId) return false;
  context.state.deviceIssues.put({ ...issue, request: null, lastAnswer: answer });
  return true;
}

export function reportLanes(
  { lanes, ...till }: OfTill & { lanes: (DeviceIssueLane & { id: string })[] },
  context: CloudContext,
): boolean {
  const laneOf = new Map(lanes.map(({ id, ...lane }) => [id, lane]));
  for (const issue of openIssues(context, till)) {
    context.state.deviceIssues.put({ ...issue, lane: laneOf.get(issue.id) ?? null });
  }
  return true;
}
