import type { FormPost } from './documents';

/** For places whose HTTP client takes a file as a blob. */
export async function postBlob({ url, fields, file, timeoutMs }: FormPost, content: Blob): Promise<number> {
  const form = new FormData();
  for (const { name, value } of fields) form.append(name, value);
  form.append('file', content.slice(0, content.size, file.contentType), file.name);
  const response = await fetch(url, { method: 'POST', body: form, signal: AbortSignal.timeout(timeoutMs) });
  return response.status;
}
