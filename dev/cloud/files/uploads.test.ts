import { afterAll, beforeAll, expect, it } from 'vitest';
import { PosFieldUploadUrlDocument } from '../../../src/api/operations/works/field-works';
import { startWorld, type World } from '../../world';
import { CLOUD_PATHS } from '../addresses';
import { askAs } from '../ask-as';

let world: World;
beforeAll(async () => {
  world = await startWorld();
});
afterAll(() => world.stop());

/** Asks for a form and sends it; answers the status, or null when the line broke. */
async function upload({ lateByMs = 0 } = {}): Promise<number | null> {
  const wanted = { businessId: 'levante', contentType: 'image/jpeg', size: 4, type: 'CHECKLIST_PHOTO' } as const;
  const host = new URL(world.url).host;
  const { fields } = askAs(world.cloud, 'bruno')(PosFieldUploadUrlDocument, wanted, { host }).data!.getUploadUrl;
  const form = new FormData();
  for (const { name, value } of fields) form.append(name, value);
  form.append('file', new Blob(['foto']), 'foto.jpg');
  world.faults.clockOffMs = lateByMs;
  const response = await fetch(world.url + CLOUD_PATHS.uploads, { method: 'POST', body: form }).catch(() => null);
  world.faults.clockOffMs = 0;
  return response && response.status;
}

it('takes a file in only while its form is fresh', async () => {
  expect(await upload()).toBe(204);
  expect(await upload({ lateByMs: 10 * 60_000 })).toBe(403);
});

it.each([
  [{ kind: 'cut' }, null, 0],
  [{ kind: 'lost' }, null, 1],
  [{ kind: 'status', status: 503 }, 503, 0],
] as const)('a file whose line is %o', async (fault, status, arrived) => {
  const received = () =>
    [...world.cloud.state.files].filter(({ id, content }) => id.includes('photo') && content).length;
  const before = received();
  world.faults.next(fault, 'Upload');
  expect(await upload()).toBe(status);
  expect(received() - before).toBe(arrived);
});
