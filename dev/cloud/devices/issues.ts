import type { CloudContext } from '../context';
import { refusal } from '../refusal';
import type { DeviceIssueAnswer, DeviceIssueLane, DeviceIssueRecord } from './records';

interface OfTill {
  locationId: string;
  terminalId?: string | null;
}

type Audience = 'internal' | 'restaurant';

/** That two programs add an order up differently is for those who wrote them. */
const audienceOf = ({ kind }: DeviceIssueRecord): Audience => (kind === 'total_divergence' ? 'internal' : 'restaurant');

export const issueView = (issue: DeviceIssueRecord) => ({
  ...issue,
  state: issue.settledAt === null ? 'open' : 'resolved',
  audience: audienceOf(issue),
});

/** Without an audience, those of every one. */
export const openIssues = (
  { state }: Pick<CloudContext, 'state'>,
  { locationId, terminalId, audience }: OfTill & { audience?: Audience | null },
): DeviceIssueRecord[] =>
  state.deviceIssues
    .where('locationId', locationId)
    .filter(
      (issue) =>
        issue.settledAt === null &&
        (terminalId == null || issue.terminalId === terminalId) &&
        (audience == null || audienceOf(issue) === audience),
    );

type ReportedIssue = Pick<DeviceIssueRecord, 'code' | 'id' | 'kind' | 'occurredAt' | 'params'>;

export function reportIssues(
  { locationId, terminalId = null, issues }: OfTill & { issues: ReportedIssue[] },
  { state }: CloudContext,
): boolean {
  const fresh = { locationId, terminalId, settledAt: null, request: null, lastAnswer: null, lane: null };
  for (const issue of issues) state.deviceIssues.put({ ...fresh, ...state.deviceIssues.get(issue.id), ...issue });
  return true;
}

function settle(issues: readonly DeviceIssueRecord[], context: CloudContext): void {
  const settledAt = context.nextInstant();
  for (const issue of issues) context.state.deviceIssues.put({ ...issue, settledAt, request: null });
}

export function settleIssues({ ids, ...till }: OfTill & { ids: string[] }, context: CloudContext): boolean {
  settle(
    openIssues(context, till).filter(({ id }) => ids.includes(id)),
    context,
  );
  return true;
}

/** Somebody says that there is nothing left to do. */
export function resolveIssue({ id, locationId }: { id: string; locationId: string }, context: CloudContext) {
  const issue = context.state.deviceIssues.get(id);
  if (issue?.locationId !== locationId) throw refusal('NOT_FOUND', 'device_issue_not_found');
  if (issue.settledAt === null) settle([issue], context);
  return issueView(context.state.deviceIssues.get(id)!);
}

export function resolveIssues(
  { keepStuckCommands, ...which }: OfTill & { audience: Audience; keepStuckCommands: boolean },
  context: CloudContext,
): number {
  const isStuck = ({ kind, code }: DeviceIssueRecord) =>
    kind === 'command_rejected' && code !== 'command_auto_discarded';
  const open = openIssues(context, which).filter((issue) => !(keepStuckCommands && isStuck(issue)));
  settle(open, context);
  return open.length;
}

/** False for a request that the back office has withdrawn or replaced in the meantime. */
export function answerRequest(
  { id, locationId, terminalId, ...answer }: OfTill & { id: string } & DeviceIssueAnswer,
  { state }: CloudContext,
): boolean {
  const issue = state.deviceIssues.get(id);
  if (issue?.locationId !== locationId || issue.terminalId !== terminalId) return false;
  // That a command got stuck again is told after the request was answered.
  if (answer.requestId !== (issue.request?.id ?? issue.lastAnswer?.requestId)) return false;
  state.deviceIssues.put({ ...issue, request: null, lastAnswer: answer });
  return true;
}

/** A handheld and its mother till each tell of their own lanes. */
export function reportLanes(
  { lanes, ...till }: OfTill & { lanes: (DeviceIssueLane & { id: string })[] },
  context: CloudContext,
): boolean {
  const laneOf = new Map(lanes.map(({ id, ...lane }) => [id, lane]));
  for (const issue of openIssues(context, till)) {
    const lane = laneOf.get(issue.id);
    if (lane) context.state.deviceIssues.put({ ...issue, lane });
  }
  return true;
}

/** What the back office does with an issue: the till hears of it on its next round. */
export function askTill(
  state: CloudContext['state'],
  id: string,
  action: 'discard' | 'retry',
  requestId: string,
): void {
  const issue = state.deviceIssues.get(id);
  if (issue?.settledAt === null) state.deviceIssues.put({ ...issue, request: { id: requestId, action } });
}
