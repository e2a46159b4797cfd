import { randomUUID } from 'node:crypto';
import type { IncomingMessage, ServerResponse } from 'node:http';
import type { CloudState } from '../state';
import { askTill } from './issues';
import type { DeviceIssueAnswer, DeviceIssueRecord } from './records';

/** Where somebody plays the office: what the tills couldn't settle, and what they are to do about it. */
export const BACK_OFFICE_PAGE = '/ufficio';

const ACTIONS = { retry: 'Ritenta', discard: 'Scarta' } as const;
type Action = keyof typeof ACTIONS;

const isAction = (text: string | undefined): text is Action => text !== undefined && Object.hasOwn(ACTIONS, text);

/** Answers false for a request that isn't the office's. */
export const answerAsBackOffice =
  (state: CloudState) =>
  ({ method, url = '/' }: IncomingMessage, response: ServerResponse): boolean => {
    const path = url.split('?', 1)[0]!;
    if (path !== BACK_OFFICE_PAGE && !path.startsWith(`${BACK_OFFICE_PAGE}/`)) return false;
    const [id, action] = path.slice(BACK_OFFICE_PAGE.length + 1).split('/');
    if (method === 'POST') {
      if (isAction(action)) askTill(state, id!, action, randomUUID());
      response.writeHead(303, { Location: BACK_OFFICE_PAGE }).end();
    } else response.writeHead(200, { 'Content-Type': 'text/html; charset=utf-8' }).end(pageOf(state));
    return true;
  };

const escaped = (text: string) => text.replace(/[&<>"]/g, (sign) => `&#${sign.charCodeAt(0)};`);

const pageOf = (state: CloudState) => `<!doctype html>
<html lang="it">
  <meta http-equiv="refresh" content="5">
  <meta name="viewport" content="width=device-width">
  <title>Ufficio</title>
  <style>
    body { font: 18px system-ui; margin: 2em; }
    button { font: inherit; padding: 0.4em 1em; }
    form { display: inline; }
  </style>
  <h1>Anomalie delle casse</h1>
  <p>Una cassa passa a vedere ogni cinque minuti, e appena qualcuno la riprende in mano.</p>
  ${Array.from(state.deviceIssues, (issue) => drawIssue(state, issue)).join('\n') || '<p>Nessuna.</p>'}
</html>`;

function drawIssue({ terminals }: CloudState, issue: DeviceIssueRecord): string {
  const { id, terminalId, code, params, settledAt, request, lastAnswer, lane } = issue;
  const till = terminals.get(terminalId)?.name ?? 'Senza cassa';
  const facts = [code, ...params.map(({ key, value }) => `${key}: ${value}`)].join(' · ');
  const buttons = Object.entries(ACTIONS).map(
    ([action, label]) =>
      `<form method="post" action="${BACK_OFFICE_PAGE}/${id}/${action}"><button>${label}</button></form>`,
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
