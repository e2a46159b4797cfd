import type { GraphqlCallOptions } from '../../api/graphql-executor';
import type { QueuedCommand } from '../outbox/queue/queued-command';
import type { CommandSender } from './command-sender';
import type { SignerAuth } from './signer-gate';

export function callOptions(sender: CommandSender, command: QueuedCommand, signer: SignerAuth): GraphqlCallOptions {
  const { actorUserId, signerToken } = command;
  return {
    headers: commandHeaders(sender, command),
    timeoutMs: sender.timeoutMs,
    auth: signer.kind === 'token' ? { getIdToken: async () => signer.token } : undefined,
    // What this till may do is no right of a handheld's user who hasn't signed.
    tillPermissions: actorUserId && !signerToken ? false : undefined,
  };
}

/** The command's own id goes with every attempt: by it the cloud does once what arrives twice. */
function commandHeaders(sender: CommandSender, command: QueuedCommand): Record<string, string> {
  const { id, actorUserId, signerToken } = command;
  if (!actorUserId) return { 'x-command-id': id };
  const forwardingTerminalId = command.forwardingTerminalId ?? sender.forwardingTerminalId;
  return {
    'x-command-id': id,
    'x-on-behalf-of': actorUserId,
    ...(forwardingTerminalId && { 'x-forwarding-terminal-id': forwardingTerminalId }),
    ...(signerToken && { 'x-till-signer-token': signerToken }),
  };
}
