import type { CloudState } from '../state';

// The app's types know forms only as something to send.
interface ReceivedForm {
  get(name: string): unknown;
}

/** Takes a form with a file in; answers the HTTP status. Only what was announced comes in, once. */
export async function receiveUpload({ files }: CloudState, contentType: string, body: Uint8Array<ArrayBuffer>) {
  const response = new Response(body, { headers: { 'content-type': contentType } });
  const form = (await response.formData().catch(() => null)) as ReceivedForm | null;
  const file = form?.get('file');
  const wanted = files.get(String(form?.get('key')));
  if (!(file instanceof File) || !wanted) return 400;
  if (form?.get('token') !== wanted.uploadToken || wanted.content) return 403;
  if (file.size !== wanted.size) return 400;
  files.put({ ...wanted, content: new Uint8Array(await file.arrayBuffer()) });
  return 204;
}
