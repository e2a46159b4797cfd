import { existsSync, mkdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import type { DocumentFiles, FormPost, StoredFile } from '../../../src/platform/documents/documents';
import { UPLOAD, type Faults } from '../../cloud/faults';
import { receiveUpload } from '../../cloud/files/receive-upload';
import type { Dice } from '../clockwork/dice';
import type { OpenHouse } from '../roaming';
import { HOUSE_CLOCK } from '../clockwork/timeline';

interface PhoneFacts {
  name: string;
  dice: Dice;
  faults: Faults;
}

/** The pictures on one phone, as text: they outlive its app, and leave over the same line as all that it says. */
export function createPhoneFiles({ timeline, cloud, directory }: OpenHouse, { name, dice, faults }: PhoneFacts) {
  const album = join(directory, `${name}-album`);
  mkdirSync(album, { recursive: true });

  function keep(file: string, content: string): StoredFile {
    const uri = join(album, file);
    // At once: simulated time doesn't wait for a disk.
    writeFileSync(uri, content);
    return { uri, size: content.length };
  }
  const look = (uri: string): string => readFileSync(uri, 'utf8');

  const files: DocumentFiles = {
    moveInto: async (_folder, file, source) => keep(file, look(source)),
    writeBase64: async (_folder, file, base64) => keep(file, atob(base64)),
    exists: async (uri) => existsSync(uri),
    delete: async (uri) => rmSync(uri, { force: true }),

    postForm: (post) =>
      new Promise((answer, fail) => {
        const phone = timeline.acting();
        const fault = faults.of(UPLOAD);
        const lateMs = fault?.kind === 'late' ? fault.ms : 0;
        const onTheWay = () => dice.between(50, 8000) + lateMs / 2;
        const breakOff = (ms = onTheWay()) =>
          void timeline.after(ms, phone, () => fail(new TypeError('Network request failed')));
        if (fault?.kind === 'cut') return breakOff();
        if (fault?.kind === 'stalled') return breakOff(post.timeoutMs);

        const form = formOf(post, look(post.file.uri));
        timeline.after(onTheWay(), HOUSE_CLOCK, () => {
          const status = fault?.kind === 'status' ? Promise.resolve(fault.status) : receiveUpload(cloud, ...form);
          if (fault?.kind === 'lost') return breakOff();
          timeline.after(onTheWay(), phone, () => void status.then(answer));
        });
      }),
  };
  return { files, look };
}

const BOUNDARY = 'picture-from-the-road';

/** What kind of form it is, and the form. */
function formOf({ fields, file }: FormPost, content: string): [string, Uint8Array<ArrayBuffer>] {
  const part = (about: string, value: string) =>
    `--${BOUNDARY}\r\ncontent-disposition: form-data; ${about}\r\n\r\n${value}\r\n`;
  const parts = [
    ...fields.map(({ name, value }) => part(`name="${name}"`, value)),
    part(`name="file"; filename="${file.name}"`, content),
    `--${BOUNDARY}--\r\n`,
  ];
  return [`multipart/form-data; boundary=${BOUNDARY}`, new TextEncoder().encode(parts.join(''))];
}
