import type { IncomingMessage, Server, ServerResponse } from 'node:http';
import { buffer, json } from 'node:stream/consumers';
import { setTimeout as wait } from 'node:timers/promises';
import { subscribe } from 'graphql';
import { useServer as serveGraphqlWs } from 'graphql-ws/use/ws';
import { WebSocketServer } from 'ws';
import { CLOUD_PATHS, CLOUD_ROOT } from './addresses';
import { updatePolicy } from './assets/update-policy';
import type { RequestHeaders } from './caller';
import type { Cloud, CloudRequest } from './cloud';
import { UPLOAD, type Fault, type Faults } from './faults';
import { receiveUpload } from './files/receive-upload';
import { refusal } from './refusal';
import type { createUserPool } from './sign-in/user-pool';

interface ServedCloud {
  cloud: Cloud;
  faults: Faults;
  userPool: Pick<ReturnType<typeof createUserPool>, 'handle'>;
}

/** The cloud's HTTP side. Answers false for a request that isn't the cloud's. */
export function createCloudHandler({ cloud, faults, userPool }: ServedCloud) {
  cloud.state.files.put(updatePolicy());

  async function answerGraphql(request: IncomingMessage, response: ServerResponse): Promise<void> {
    const question = (await json(request).catch(() => null)) as Omit<CloudRequest, 'headers'> | null;
    if (typeof question?.query !== 'string') return end(response, 400);
    const fault = faults.of(question.query);
    if (fault?.kind === 'cut') return void response.destroy();
    if (fault?.kind === 'status') return end(response, fault.status);
    const call = { headers: request.headers as RequestHeaders, ...question };
    const result = fault?.kind === 'refused' ? { errors: [refusalOf(fault)] } : cloud.execute(call);
    if (fault?.kind === 'doubled') cloud.execute(call);
    const body = JSON.stringify(result);
    if (fault?.kind === 'late') await wait(fault.ms);
    if (fault?.kind === 'lost') return void response.destroy();
    response.writeHead(200, { 'content-type': 'application/json' });
    if (fault?.kind === 'stalled') return void response.write(body.slice(0, body.length / 2));
    response.end(body);
  }

  async function answerUpload(request: IncomingMessage, response: ServerResponse): Promise<void> {
    const fault = faults.of(UPLOAD);
    if (fault?.kind === 'cut') return void response.destroy();
    if (fault?.kind === 'status' || fault?.kind === 'refused') return end(response, fault.status ?? 403);
    const body = new Uint8Array(await buffer(request));
    const status = await receiveUpload(cloud, request.headers['content-type'] ?? '', body);
    if (fault?.kind === 'late') await wait(fault.ms);
    if (fault?.kind === 'lost' || fault?.kind === 'stalled') return void response.destroy();
    end(response, status);
  }

  function answerAsset(path: string, response: ServerResponse): void {
    const file = cloud.state.files.get(decodeURIComponent(path));
    if (!file?.content) return end(response, 404);
    // Any site may upload a page with the demo account: opened from the till's address, it would read the door's key.
    response.setHeader('content-security-policy', 'sandbox');
    end(response, 200, file.contentType, file.content);
  }

  return async (request: IncomingMessage, response: ServerResponse): Promise<boolean> => {
    const pathname = pathOf(request);
    if (!pathname.startsWith(CLOUD_ROOT)) return false;
    // The till sets its clock by the cloud's, which a page reads only where it is allowed to.
    response.setHeader('date', new Date(cloud.clock.now()).toUTCString());
    response.setHeader('access-control-allow-origin', '*');
    response.setHeader('access-control-expose-headers', 'date');
    response.setHeader('cross-origin-resource-policy', 'cross-origin');
    try {
      if (pathname.startsWith(CLOUD_PATHS.signIn)) await userPool.handle(request, response);
      else if (request.method === 'OPTIONS') allowAnyHeader(request, response);
      else if (pathname === CLOUD_PATHS.graphql && request.method === 'POST') await answerGraphql(request, response);
      else if (pathname === CLOUD_PATHS.uploads && request.method === 'POST') await answerUpload(request, response);
      else if (pathname.startsWith(`${CLOUD_PATHS.assets}/`)) {
        answerAsset(pathname.slice(CLOUD_PATHS.assets.length + 1), response);
      } else end(response, 404);
    } catch (error) {
      console.error('The cloud failed', error);
      if (!response.headersSent) end(response, 500);
      else response.destroy();
    }
    return true;
  };
}

const refusalOf = ({ kind: _, code, rule, ...more }: Extract<Fault, { kind: 'refused' }>) => refusal(code, rule, more);

const pathOf = ({ url = '/' }: IncomingMessage) => url.split('?', 1)[0]!;

function end(response: ServerResponse, status: number, type?: string, body?: string | Uint8Array): void {
  response.writeHead(status, type ? { 'content-type': type } : {}).end(body);
}

function allowAnyHeader(request: IncomingMessage, response: ServerResponse): void {
  response.setHeader('access-control-allow-headers', request.headers['access-control-request-headers'] ?? '*');
  end(response, 204);
}

/** Subscriptions, on the path of the questions. The connection says once what every question says in its headers. */
export function serveSubscriptions(server: Server, cloud: Cloud) {
  const sockets = new WebSocketServer({ noServer: true });
  const served = serveGraphqlWs(
    {
      subscribe,
      onConnect: ({ connectionParams }) => cloud.isSignedIn((connectionParams ?? {}) as RequestHeaders),
      onSubscribe: ({ connectionParams }, _id, { query, variables }) =>
        cloud.subscription({ headers: connectionParams as RequestHeaders, query, variables }),
    },
    sockets,
  );
  server.on('upgrade', (request, socket, head) => {
    if (pathOf(request) !== CLOUD_PATHS.graphql) return;
    sockets.handleUpgrade(request, socket, head, (client) => sockets.emit('connection', client, request));
  });
  return {
    /** The lines break; the tills may come back at once. */
    cut(): void {
      for (const client of sockets.clients) client.terminate();
    },
    stop: () => served.dispose(),
  };
}
