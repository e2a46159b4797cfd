import { type AnswerOf, fieldsOf, listOf, orNull, text, value } from '../../fields-of';
import { graphql } from '../../graphql-executor';
import { operation } from '../../operation';
import type { DeviceIssueAudience } from '../../schema-enums';

/** An issue as a till tells it, and as it gets it back. */
const DEVICE_ISSUE_REPORT = {
  id: text,
  kind: text,
  code: text,
  occurredAt: text,
  params: listOf({ key: text, value: text }),
};
export interface DeviceIssueReport extends AnswerOf<typeof DEVICE_ISSUE_REPORT> {}

export const ReportDeviceIssuesDocument = operation<{
  input: { locationId: string; terminalId: string | null; issues: DeviceIssueReport[] };
}>('mutation ReportDeviceIssues($input: ReportDeviceIssuesInput!)')({
  reportDeviceIssues: value<boolean>({ $: 'input: $input' }),
});

export const ReportSettledDeviceIssuesDocument = operation<{
  input: { locationId: string; terminalId: string | null; ids: string[] };
}>('mutation ReportSettledDeviceIssues($input: ReportSettledDeviceIssuesInput!)')({
  reportSettledDeviceIssues: value<boolean>({ $: 'input: $input' }),
});

interface OpenDeviceIssues {
  /** Those of the till; without one, of the whole location. */
  deviceIssues: { id: string }[];
  /** What somebody in the restaurant can do something about, whichever device told of it. */
  ofLocation: DeviceIssueReport[];
}

export const PosOpenDeviceIssuesDocument = graphql<OpenDeviceIssues, { locationId: string; terminalId: string | null }>(
  () => `query PosOpenDeviceIssues($locationId: ID!, $terminalId: ID) {
    deviceIssues(locationId: $locationId, terminalId: $terminalId) { id }
    ofLocation: deviceIssues(locationId: $locationId, audience: restaurant) { ${fieldsOf(DEVICE_ISSUE_REPORT)} }
  }`,
);

/** Those that somebody in the restaurant can do something about. */
export const PosDeviceIssueListDocument = operation<{ locationId: string; terminalId: string | null }>(
  'query PosDeviceIssueList($locationId: ID!, $terminalId: ID)',
)({
  deviceIssues: listOf({
    $: 'locationId: $locationId, terminalId: $terminalId, audience: restaurant',
    ...DEVICE_ISSUE_REPORT,
  }),
});

export const PosResolveDeviceIssueDocument = operation<{ input: { locationId: string; id: string } }>(
  'mutation PosResolveDeviceIssue($input: ResolveDeviceIssueInput!)',
)({ resolveDeviceIssue: { $: 'input: $input', id: text, state: value<'open' | 'resolved'>() } });

interface ResolveDeviceIssuesInput {
  locationId: string;
  terminalId?: string;
  audience: DeviceIssueAudience;
  /** Their commands still wait on a till: to close the issue would only hide them. */
  keepStuckCommands: boolean;
}

export const PosResolveDeviceIssuesDocument = operation<{ input: ResolveDeviceIssuesInput }>(
  'mutation PosResolveDeviceIssues($input: ResolveDeviceIssuesInput!)',
)({ resolveDeviceIssues: value<number>({ $: 'input: $input' }) });

export const PosDeviceIssueRequestsDocument = operation<{ locationId: string; terminalId: string }>(
  'query PosDeviceIssueRequests($locationId: ID!, $terminalId: ID!)',
)({
  deviceIssueRequests: listOf({
    $: 'locationId: $locationId, terminalId: $terminalId',
    id: text,
    request: orNull({ id: text, action: text }),
  }),
});

export interface DeviceIssueRequestAnswer {
  id: string;
  locationId: string;
  terminalId: string;
  requestId: string;
  outcome: 'discarded' | 'already_discarded' | 'retried' | 'retry_failed' | 'refused' | 'not_found';
  discardedAlong: number | null;
  keptInLane: number | null;
  tillDiscardedAt: string | null;
}

export const AnswerDeviceIssueRequestDocument = operation<{ input: DeviceIssueRequestAnswer }>(
  'mutation AnswerDeviceIssueRequest($input: AnswerDeviceIssueRequestInput!)',
)({ answerDeviceIssueRequest: value<boolean>({ $: 'input: $input' }) });

interface KindCount {
  kind: string;
  count: number;
}

/** What discarding a stuck command would take with it. */
export interface DeviceIssueLane {
  id: string;
  takesTheOrder: boolean;
  behind: number;
  along: KindCount[];
  kept: KindCount[];
}

export const ReportDeviceIssueLanesDocument = operation<{
  input: { locationId: string; terminalId: string; lanes: DeviceIssueLane[] };
}>('mutation ReportDeviceIssueLanes($input: ReportDeviceIssueLanesInput!)')({
  reportDeviceIssueLanes: value<boolean>({ $: 'input: $input' }),
});
