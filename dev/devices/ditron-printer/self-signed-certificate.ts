import { createHash, createPrivateKey, createPublicKey, sign } from 'node:crypto';

const SEQUENCE = 0x30;
const SET = 0x31;

/** One value as certificates are written: what it is, how long, and what it holds. */
function der(tag: number, ...content: (Buffer | number[])[]): Buffer {
  const body = Buffer.concat(content.map((part) => Buffer.from(part)));
  const { length } = body;
  const size = length < 0x80 ? [length] : length < 0x100 ? [0x81, length] : [0x82, length >> 8, length & 0xff];
  return Buffer.concat([Buffer.from([tag, ...size]), body]);
}

const ED25519 = der(SEQUENCE, der(0x06, [0x2b, 0x65, 0x70]));
const COMMON_NAME = der(0x06, [0x55, 0x04, 0x03]);
const utcTime = (text: string) => der(0x17, Buffer.from(text));

/** A key that the same name always brings back, so that a printer is itself again after it was off. */
function keyOf(name: string) {
  const seed = createHash('sha256').update(name).digest();
  return createPrivateKey({
    key: der(SEQUENCE, der(0x02, [0]), ED25519, der(0x04, der(0x04, seed))),
    format: 'der',
    type: 'pkcs8',
  });
}

/** A certificate as a printer makes one for itself: nobody vouches for it. */
export function selfSignedCertificate(name: string): { key: string; cert: string } {
  const privateKey = keyOf(name);
  const subject = der(SEQUENCE, der(SET, der(SEQUENCE, COMMON_NAME, der(0x0c, Buffer.from(name)))));
  const content = der(
    SEQUENCE,
    der(0x02, [1]),
    ED25519,
    subject,
    der(SEQUENCE, utcTime('200101000000Z'), utcTime('491231235959Z')),
    subject,
    createPublicKey(privateKey).export({ type: 'spki', format: 'der' }),
  );
  const certificate = der(SEQUENCE, content, ED25519, der(0x03, [0], sign(null, content, privateKey)));
  return {
    key: privateKey.export({ type: 'pkcs8', format: 'pem' }) as string,
    cert: `-----BEGIN CERTIFICATE-----\n${certificate.toString('base64')}\n-----END CERTIFICATE-----\n`,
  };
}
