import { graphql } from '../graphql-executor';
import type { DeviceIssueAudience } from '../schema-enums';

/** An issue as a till tells it, and as it gets it back. */
export interface DeviceIssueReport {
  id: string;
  kind: string;
  code: string;
  params: { key: string; value: string }[];
  occurredAt: string;
}

export const ReportDeviceIssuesDocument = graphql<
  { reportDeviceIssues: boolean },
  { input: { locationId: string; terminalId: string | null; issues: DeviceIssueReport[] } }
>(`
  mutation ReportDeviceIssues($input: ReportDeviceIssuesInput!) {
    reportDeviceIssues(input: $input)
  }
`);

export const ReportSettledDeviceIssuesDocument = graphql<
  { reportSettledDeviceIssues: boolean },
  { input: { locationId: string; terminalId: string | null; ids: string[] } }
>(`
  mutation ReportSettledDeviceIssues($input: ReportSettledDeviceIssuesInput!) {
    reportSettledDeviceIssues(input: $input)
  }
`);

export const PosOpenDeviceIssuesDocument = graphql<
  { deviceIssues: { id: string }[] },
  /** Without a till, those of the whole location. */
  { locationId: string; terminalId: string | null }
>(`
  query PosOpenDeviceIssues($locationId: ID!, $terminalId: ID) {
    deviceIssues(locationId: $locationId, terminalId: $terminalId) {
      id
    }
  }
`);

/** Those that somebody in the restaurant can do something about. */
export const PosDeviceIssueListDocument = graphql<
  { deviceIssues: DeviceIssueReport[] },
  { locationId: string; terminalId: string | null }
>(`
  query PosDeviceIssueList($locationId: ID!, $terminalId: ID) {
    deviceIssues(locationId: $locationId, terminalId: $terminalId, audience: restaurant) {
      id
      kind
      code
      occurredAt
      params {
        key
        value
      }
    }
  }
`);

export const PosResolveDeviceIssueDocument = graphql<
  { resolveDeviceIssue: { id: string; state: 'open' | 'resolved' } },
  { input: { locationId: string; id: string } }
>(`
  mutation PosResolveDeviceIssue($input: ResolveDeviceIssueInput!) {
    resolveDeviceIssue(input: $input) {
      id
      state
    }
  }
`);

interface ResolveDeviceIssuesInput {
  locationId: string;
  terminalId?: string;
  audience: DeviceIssueAudience;
  /** Their commands still wait on a till: to close the issue would only hide them. */
  keepStuckCommands: boolean;
}

export const PosResolveDeviceIssuesDocument = graphql<
  { resolveDeviceIssues: number },
  { input: ResolveDeviceIssuesInput }
>(`
  mutation PosResolveDeviceIssues($input: ResolveDeviceIssuesInput!) {
    resolveDeviceIssues(input: $input)
  }
`);

export const PosDeviceIssueRequestsDocument = graphql<
  { deviceIssueRequests: { id: string; request: { id: string; action: string } | null }[] },
  { locationId: string; terminalId: string }
>(`
  query PosDeviceIssueRequests($locationId: ID!, $terminalId: ID!) {
    deviceIssueRequests(locationId: $locationId, terminalId: $terminalId) {
      id
      request {
        id
        action
      }
    }
  }
`);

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

export const AnswerDeviceIssueRequestDocument = graphql<
  { answerDeviceIssueRequest: boolean },
  { input: DeviceIssueRequestAnswer }
>(`
  mutation AnswerDeviceIssueRequest($input: AnswerDeviceIssueRequestInput!) {
    answerDeviceIssueRequest(input: $input)
  }
`);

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

export const ReportDeviceIssueLanesDocument = graphql<
  { reportDeviceIssueLanes: boolean },
  { input: { locationId: string; terminalId: string; lanes: DeviceIssueLane[] } }
>(`
  mutation ReportDeviceIssueLanes($input: ReportDeviceIssueLanesInput!) {
    reportDeviceIssueLanes(input: $input)
  }
`);
