import { randomUUID } from 'node:crypto';
import type { IncomingMessage, ServerResponse } from 'node:http';
import { escaped, sendDeskPage } from '../../web/desk-page';
import type { CloudState } from '../state';
import { askTill } from './issues';
import type { DeviceIssueAnswer, DeviceIssueRecord } from './records';

/** Where somebody plays the office: what the tills couldn't settle, and what they are to do about it. */
export const OFFICE_DESK_PAGE = '/ufficio';

const ACTIONS = { retry: 'Ritenta', discard: 'Scarta' } as const;
type Action = keyof typeof ACTIONS;

const isAction = (text: string | undefined): text is Action => text !== undefined && Object.hasOwn(ACTIONS, text);

/** Answers false for a request that isn't the office's. */
export const answerAtOfficeDesk =
  (state: CloudState) =>
  ({ method, url = '/' }: IncomingMessage, response: ServerResponse): boolean => {
    const path = url.split('?', 1)[0]!;
    if (path !== OFFICE_DESK_PAGE && !path.startsWith(`${OFFICE_DESK_PAGE}/`)) return false;
    const [id, action] = path.slice(OFFICE_DESK_PAGE.length + 1).split('/');
    if (method === 'POST') {
      if (isAction(action)) askTill(state, id!, action, randomUUID());
      response.writeHead(303, { Location: OFFICE_DESK_PAGE }).end();
    } else sendDeskPage(response, pageOf(state));
    return true;
  };

const pageOf = (state: CloudState) => ({
  title: 'Ufficio',
  refreshSeconds: 5,
  body: [
    '<h1>Anomalie delle casse</h1>',
    '<p>Una cassa passa a vedere ogni cinque minuti, e appena qualcuno la riprende in mano.</p>',
    ...(state.deviceIssues.size === 0 ? ['<p>Nessuna.</p>'] : []),
    ...Array.from(state.deviceIssues, (issue) => drawIssue(state, issue)),
  ],
});

function drawIssue({ terminals }: CloudState, issue: DeviceIssueRecord): string {
  const { id, terminalId, code, params, settledAt, request, lastAnswer, lane } = issue;
  const till = terminals.get(terminalId)?.name ?? 'Senza cassa';
  const facts = [code, ...params.map(({ key, value }) => `${key}: ${value}`)].join(' · ');
  const buttons = Object.entries(ACTIONS).map(
    ([action, label]) =>
      `<form method="post" action="${OFFICE_DESK_PAGE}/${id}/${action}"><button>${label}</button></form>`,
  );
  const lines = [
    lane?.takesTheOrder &&
      `Scartandolo se ne va anche l’ordine, con altre ${lane.along.reduce((sum, { count }) => sum + count, 0)} operazioni.`,
    request && `Chiesto alla cassa: ${ACTIONS[request.action].toLowerCase()}.`,
    lastAnswer && `La cassa ha risposto: ${answerText(lastAnswer)}.`,
    settledAt === null ? buttons.join(' ') : 'Risolta.',
  ];
  return `<h2>${escaped(`${till}: ${facts}`)}</h2>
  ${lines.flatMap((line) => (line ? [`<p>${line}</p>`] : [])).join('\n  ')}`;
}

const OUTCOMES: Record<string, string> = {
  discarded: 'scartato',
  already_discarded: 'era già scartato',
  retried: 'ritentato',
  retry_failed: 'ritentato, e di nuovo fermo',
  refused: 'questo non si scarta da qui',
  not_found: 'non c’è più niente da fare',
};

function answerText({ outcome, discardedAlong, keptInLane }: DeviceIssueAnswer): string {
  const others = [
    discardedAlong && `insieme a ${discardedAlong} altri gesti`,
    keptInLane && `${keptInLane} restano in coda`,
  ];
  return [OUTCOMES[outcome] ?? outcome, ...others].filter(Boolean).join(', ');
}
