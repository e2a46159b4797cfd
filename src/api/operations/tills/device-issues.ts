import { operation } from '../../operation';
import type { DeviceIssueAudience } from '../../schema-enums';

/** An issue as a till tells it, and as it gets it back. */
export interface DeviceIssueReport {
  id: string;
  kind: string;
  code: string;
  params: { key: string; value: string }[];
  occurredAt: string;
}

export const ReportDeviceIssuesDocument = operation<
  { reportDeviceIssues: boolean },
  { input: { locationId: string; terminalId: string | null; issues: DeviceIssueReport[] } }
>('mutation ReportDeviceIssues($input: ReportDeviceIssuesInput!)', { reportDeviceIssues: { $: 'input: $input' } });

export const ReportSettledDeviceIssuesDocument = operation<
  { reportSettledDeviceIssues: boolean },
  { input: { locationId: string; terminalId: string | null; ids: string[] } }
>('mutation ReportSettledDeviceIssues($input: ReportSettledDeviceIssuesInput!)', {
  reportSettledDeviceIssues: { $: 'input: $input' },
});

export const PosOpenDeviceIssuesDocument = operation<
  { deviceIssues: { id: string }[] },
  /** Without a till, those of the whole location. */
  { locationId: string; terminalId: string | null }
>('query PosOpenDeviceIssues($locationId: ID!, $terminalId: ID)', {
  deviceIssues: { $: 'locationId: $locationId, terminalId: $terminalId', id: true },
});

/** Those that somebody in the restaurant can do something about. */
export const PosDeviceIssueListDocument = operation<
  { deviceIssues: DeviceIssueReport[] },
  { locationId: string; terminalId: string | null }
>('query PosDeviceIssueList($locationId: ID!, $terminalId: ID)', {
  deviceIssues: {
    $: 'locationId: $locationId, terminalId: $terminalId, audience: restaurant',
    id: true,
    kind: true,
    code: true,
    occurredAt: true,
    params: { key: true, value: true },
  },
});

export const PosResolveDeviceIssueDocument = operation<
  { resolveDeviceIssue: { id: string; state: 'open' | 'resolved' } },
  { input: { locationId: string; id: string } }
>('mutation PosResolveDeviceIssue($input: ResolveDeviceIssueInput!)', {
  resolveDeviceIssue: { $: 'input: $input', id: true, state: true },
});

interface ResolveDeviceIssuesInput {
  locationId: string;
  terminalId?: string;
  audience: DeviceIssueAudience;
  /** Their commands still wait on a till: to close the issue would only hide them. */
  keepStuckCommands: boolean;
}

export const PosResolveDeviceIssuesDocument = operation<
  { resolveDeviceIssues: number },
  { input: ResolveDeviceIssuesInput }
>('mutation PosResolveDeviceIssues($input: ResolveDeviceIssuesInput!)', {
  resolveDeviceIssues: { $: 'input: $input' },
});

export const PosDeviceIssueRequestsDocument = operation<
  { deviceIssueRequests: { id: string; request: { id: string; action: string } | null }[] },
  { locationId: string; terminalId: string }
>('query PosDeviceIssueRequests($locationId: ID!, $terminalId: ID!)', {
  deviceIssueRequests: {
    $: 'locationId: $locationId, terminalId: $terminalId',
    id: true,
    request: { id: true, action: true },
  },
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

export const AnswerDeviceIssueRequestDocument = operation<
  { answerDeviceIssueRequest: boolean },
  { input: DeviceIssueRequestAnswer }
>('mutation AnswerDeviceIssueRequest($input: AnswerDeviceIssueRequestInput!)', {
  answerDeviceIssueRequest: { $: 'input: $input' },
});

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

export const ReportDeviceIssueLanesDocument = operation<
  { reportDeviceIssueLanes: boolean },
  { input: { locationId: string; terminalId: string; lanes: DeviceIssueLane[] } }
>('mutation ReportDeviceIssueLanes($input: ReportDeviceIssueLanesInput!)', {
  reportDeviceIssueLanes: { $: 'input: $input' },
});
