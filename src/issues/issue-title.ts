import { AUTO_DISCARDED_RULE, RETRIES_EXHAUSTED_RULE, SEND_INTERRUPTED_RULE } from '../sync/outbox/queue/command-state';

/** What a command got stuck on that says why not even to the outbox. */
export const COMMAND_UNSENDABLE = 'command_unsendable';

const BY_CODE = new Map([
  ...[
    COMMAND_UNSENDABLE,
    SEND_INTERRUPTED_RULE,
    RETRIES_EXHAUSTED_RULE,
    'command_kind_unknown',
    'command_variables_unreadable',
    'order_id_diverged',
  ].map((code) => [code, 'Comando fermo'] as const),
  [AUTO_DISCARDED_RULE, 'Comando scartato dopo 24 ore'],
]);

const BY_KIND = new Map([
  ['command_rejected', 'Comando rifiutato'],
  ['total_divergence', 'I totali non coincidono'],
  ['document_needs_check', 'Da verificare'],
  ['card_unresolved', 'Carta in sospeso'],
]);

export const issueTitle = ({ code, kind }: { code: string; kind: string }): string =>
  BY_CODE.get(code) ?? BY_KIND.get(kind) ?? kind;
