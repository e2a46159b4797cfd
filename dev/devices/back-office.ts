import { createServer } from 'node:http';
import { listen, stopListening } from './listen';

/** Stands for every page that the back office opens inside the app: it tells who is signed in, and answers as a page does. */
const PAGE = `<!doctype html>
<html lang="it">
  <meta charset="utf-8">
  <meta name="viewport" content="width=device-width">
  <title>Amministrazione</title>
  <style>
    body { font: 18px system-ui; margin: 1.5em; overflow-wrap: anywhere; }
    h1 { font-size: 1.4em; }
    button { font: inherit; padding: 0.6em 1em; margin: 0.2em 0.4em 0.2em 0; }
  </style>
  <h1>Amministrazione</h1>
  <p id="who"></p>
  <p id="where"></p>
  <button data-type="saved">Salva</button>
  <button data-type="close">Chiudi senza salvare</button>
  <button data-type="tokenExpired">Accesso scaduto</button>
  <script>
    const path = location.pathname;
    const token = /(?:^|; )local\\.auth\\.idToken=([^;]+)/.exec(document.cookie)?.[1];
    const claims = token && JSON.parse(atob(token.split('.')[1].replaceAll('-', '+').replaceAll('_', '/')));
    document.getElementById('who').textContent = claims ? 'Accesso di ' + claims.email : 'Nessuno ha fatto l’accesso';
    document.getElementById('where').textContent = path + location.search;
    for (const button of document.querySelectorAll('button')) {
      button.onclick = async () => {
        if (button.dataset.type === 'saved') await fetch(path, { method: 'POST' });
        parent.postMessage(JSON.stringify({ type: button.dataset.type, path }), '*');
      };
    }
  </script>
</html>`;

/**
 * The back office's site. When another world has the wanted port, its site answers the till just as well. `onSave` is
 * told the path of the page that somebody saves.
 */
export async function startBackOffice(onSave: (path: string) => void, wantedPort = 0) {
  const server = createServer((request, response) => {
    if (request.method === 'POST') {
      onSave(new URL(request.url!, 'http://localhost').pathname);
      return void response.writeHead(204).end();
    }
    response.writeHead(200, {
      'Content-Type': 'text/html; charset=utf-8',
      // The till's page shares memory with its database, and frames no other kind of page.
      'Cross-Origin-Embedder-Policy': 'credentialless',
      'Cross-Origin-Resource-Policy': 'cross-origin',
    });
    response.end(PAGE);
  });
  const port = await listen(server, wantedPort);
  return {
    url: `http://localhost:${port}`,
    stop: () => stopListening(server, () => server.closeAllConnections()),
  };
}
