import { type AtLocation } from '../at-location';
import type { CloudModule, RootField } from '../cloud-module';
import type { Records } from '../records';
import type { CloudState } from '../state';
import { claimTerminal, terminalAt, transferLocationHub, type ClaimTerminal, type TransferLocationHub } from './claims';
import {
  answerRequest,
  issueView,
  openIssues,
  reportIssues,
  reportLanes,
  resolveIssue,
  resolveIssues,
  settleIssues,
} from './issues';
import type { TerminalRecord } from './records';

interface OfTill extends AtLocation {
  terminalId: string;
}

const terminalView = (terminal: TerminalRecord) => ({
  ...terminal,
  cardCloudDeviceId: terminal.cardCloudDevice?.id ?? null,
  deviceLabel: terminal.claim?.deviceLabel ?? null,
  deviceClaimedAt: terminal.claim?.claimedAt ?? null,
});

const allOf = <Kept extends AtLocation & { id: string }>(
  recordsIn: (state: CloudState) => Records<Kept>,
): RootField<AtLocation> => ({
  needs: 'device.read',
  resolve: ({ locationId }, { state }) => recordsIn(state).where('locationId', locationId),
});

export const devicesModule: CloudModule = {
  Query: {
    terminals: {
      needs: 'device.read',
      resolve: ({ locationId }: AtLocation, { state }) =>
        state.terminals.where('locationId', locationId).map(terminalView),
    },
    poses: allOf((state) => state.cardTerminals),
    printers: allOf((state) => state.printers),
    fiscalPrinters: allOf((state) => state.fiscalPrinters),
    posLanKeys: allOf((state) => state.lanKeys),
    terminalRouting: {
      needs: 'device.read',
      resolve: ({ locationId, terminalId }: OfTill, { state }) =>
        state.terminals.get(terminalId)?.locationId === locationId
          ? { terminalId, routes: state.terminalRoutes.where('terminalId', terminalId) }
          : null,
    },
    locationHub: {
      needs: 'device.read',
      resolve: ({ locationId }: AtLocation, { state }) => state.locationHubs.get(locationId) ?? null,
    },
    deviceIssues: {
      needs: 'device.read',
      resolve: (which: Parameters<typeof openIssues>[1], context) => openIssues(context, which).map(issueView),
    },
    deviceIssueRequests: {
      needs: 'device.read',
      resolve: (till: OfTill, context) => openIssues(context, till).map(issueView),
    },
  },
  Mutation: {
    claimTerminal: {
      needs: 'device.read',
      resolve: ({ input }: { input: ClaimTerminal }, context) => terminalView(claimTerminal(input, context)),
    },
    transferLocationHub: {
      needs: 'hub.transfer',
      resolve: ({ input }: { input: TransferLocationHub }, context) => transferLocationHub(input, context),
    },
    reportTerminalLanAddress: {
      needs: 'device.read',
      resolve: ({ input }: { input: OfTill & { address: string; port: number } }, context) =>
        terminalView(
          context.state.terminals.put({
            ...terminalAt(context, input.locationId, input.terminalId),
            lanAddress: input.address,
            lanPort: input.port,
          }),
        ),
    },
    reportDeviceIssues: {
      needs: 'device.read',
      resolve: ({ input }: { input: Parameters<typeof reportIssues>[0] }, context) => reportIssues(input, context),
    },
    reportSettledDeviceIssues: {
      needs: 'device.read',
      resolve: ({ input }: { input: Parameters<typeof settleIssues>[0] }, context) => settleIssues(input, context),
    },
    answerDeviceIssueRequest: {
      needs: 'device.read',
      resolve: ({ input }: { input: Parameters<typeof answerRequest>[0] }, context) => answerRequest(input, context),
    },
    reportDeviceIssueLanes: {
      needs: 'device.read',
      resolve: ({ input }: { input: Parameters<typeof reportLanes>[0] }, context) => reportLanes(input, context),
    },
    resolveDeviceIssue: {
      needs: 'hub.control',
      resolve: ({ input }: { input: Parameters<typeof resolveIssue>[0] }, context) => resolveIssue(input, context),
    },
    resolveDeviceIssues: {
      needs: 'hub.control',
      resolve: ({ input }: { input: Parameters<typeof resolveIssues>[0] }, context) => resolveIssues(input, context),
    },
  },
};
