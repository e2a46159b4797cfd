import { expect, it } from 'vitest';
import { ResponseReader } from './response-reader';

const read = (text: string, ended = false) => {
  const reader = new ResponseReader(1000);
  const response = reader.push(new TextEncoder().encode(text)) ?? (ended ? reader.end() : null);
  return response && [response.status, new TextDecoder().decode(response.body)];
};

it.each([
  ['with its length', 'HTTP/1.1 200 OK\r\ncontent-length: 4\r\n\r\nciao'],
  ['in chunks', 'HTTP/1.1 200 OK\r\nTransfer-Encoding: chunked\r\n\r\n3\r\ncia\r\n1;x=y\r\no\r\n0\r\n\r\n'],
])('takes an answer %s as soon as it is whole, and never before', (_name, text) => {
  expect(read(text)).toEqual([200, 'ciao']);
  for (let length = 0; length < text.length - 5; length++) expect(read(text.slice(0, length), true)).toBeNull();
});

it('puts together what comes byte by byte', () => {
  const reader = new ResponseReader(1000);
  const text = 'HTTP/1.1 200 OK\r\nTransfer-Encoding: chunked\r\n\r\n3\r\ncia\r\n1\r\no\r\n0\r\n';
  const answers = Array.from(new TextEncoder().encode(text), (byte) => reader.push(Uint8Array.of(byte)));
  expect(answers.map((answer) => answer && new TextDecoder().decode(answer.body)).filter(Boolean)).toEqual(['ciao']);
});

it('waits for no chunk that takes back what came before', () => {
  expect(read('HTTP/1.1 200 OK\r\nTransfer-Encoding: chunked\r\n\r\n-5\r\n\r\n', true)).toBeNull();
});

it('takes an answer without a length when the connection ends', () => {
  const text = 'HTTP/1.0 500 Internal Server Error\r\nServer: rt\r\n\r\nguasto';
  expect([read(text), read(text, true)]).toEqual([null, [500, 'guasto']]);
});
