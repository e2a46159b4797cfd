import type { IncomingMessage, ServerResponse } from 'node:http';

type Answer = (request: IncomingMessage, response: ServerResponse) => Promise<void>;

/** For the server of a machine that takes its time to answer. A fault of its own ends the request, and is seen. */
export const answeredBy =
  (answer: Answer) =>
  (request: IncomingMessage, response: ServerResponse): void => {
    answer(request, response).catch((error: unknown) => {
      console.error('The fiscal printer failed', error);
      response.destroy();
    });
  };
