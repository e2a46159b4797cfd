import type { Cloud } from '../cloud';

// The app's types know forms only as something to send.
interface ReceivedForm {
  get(name: string): unknown;
}

type Receiving = Pick<Cloud, 'clock' | 'state'>;

/** Takes a form with a file in; answers the HTTP status. Only what was announced comes in, once and in time. */
export async function receiveUpload(cloud: Receiving, contentType: string, body: Uint8Array<ArrayBuffer>) {
  const { files } = cloud.state;
  const response = new Response(body, { headers: { 'content-type': contentType } });
  const form = (await response.formData().catch(() => null)) as ReceivedForm | null;
  const file = form?.get('file');
  const wanted = files.get(String(form?.get('key')));
  if (!(file instanceof File) || !wanted) return 400;
  if (form?.get('token') !== wanted.uploadToken || wanted.content || cloud.clock.now() > wanted.uploadUntil) return 403;
  if (file.size !== wanted.size) return 400;
  files.put({ ...wanted, content: new Uint8Array(await file.arrayBuffer()) });
  return 204;
}
