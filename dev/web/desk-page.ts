import type { ServerResponse } from 'node:http';

/** A text from elsewhere, fit to stand in a page. */
export const escaped = (text: string): string => text.replace(/[&<>"]/g, (sign) => `&#${sign.charCodeAt(0)};`);

interface DeskPage {
  title: string;
  body: readonly string[];
  /** How often it looks again by itself; never when absent. */
  refreshSeconds?: number;
}

/** Sends a page on which somebody plays those around the till. */
export function sendDeskPage(response: ServerResponse, { title, body, refreshSeconds }: DeskPage): void {
  response.writeHead(200, { 'Content-Type': 'text/html; charset=utf-8' }).end(`<!doctype html>
<html lang="it">
  <meta name="viewport" content="width=device-width">${
    refreshSeconds === undefined ? '' : `\n  <meta http-equiv="refresh" content="${refreshSeconds}">`
  }
  <title>${title}</title>
  <style>
    body { font: 20px system-ui; margin: 2em; }
    button, input { font: inherit; padding: 0.5em 1em; margin: 0.2em 0; }
    form { display: inline; }
  </style>
  ${body.join('\n  ')}
</html>`);
}
