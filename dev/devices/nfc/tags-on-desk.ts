import type { IncomingMessage, ServerResponse } from 'node:http';
import { createTag } from './nfc-field';
import type { NfcField, Tag } from './nfc-field';

/** Where somebody holds tags to the phone. */
export const TAGS_PAGE = '/tag';

/** The tags that lie on the desk beside the phone: most are as good as new. */
export function createTagsOnDesk(phone: NfcField) {
  const tags = [
    ...Array.from({ length: 6 }, () => ({ name: 'Tag nuovo', tag: createTag() })),
    { name: 'Tag che non si blocca', tag: createTag({ canBeLocked: false }) },
    { name: 'Tag che non si scrive', tag: createTag({ isWritable: false }) },
  ];

  return {
    answer({ url = '/' }: IncomingMessage, response: ServerResponse): boolean {
      const [path, query] = url.split('?');
      if (path !== TAGS_PAGE) return false;
      const held = new URLSearchParams(query).get('tag');
      if (held === null) {
        response.writeHead(200, { 'Content-Type': 'text/html; charset=utf-8' }).end(drawTags(tags, phone.held()));
        return true;
      }
      const chosen = tags[Number(held || -1)];
      if (chosen) phone.hold(chosen.tag);
      else phone.takeAway();
      response.writeHead(303, { Location: TAGS_PAGE }).end();
      return true;
    },
  };
}

const drawTags = (tags: readonly { name: string; tag: Tag }[], held: Tag | null) => `<!doctype html>
<html lang="it">
  <meta name="viewport" content="width=device-width">
  <title>Tag NFC</title>
  <style>
    body { font: 20px system-ui; margin: 2em; }
    button { font: inherit; padding: 0.5em 1em; }
  </style>
  <h1>Tag NFC</h1>
  ${tags
    .map(({ name, tag }, index) => {
      const isHeld = tag === held;
      const carried = tag.url === null ? 'vuoto' : tag.url.replace(/[^\w.:/-]/g, '');
      return `<form action="${TAGS_PAGE}"><input type="hidden" name="tag" value="${isHeld ? '' : index}">
  <p><button>${isHeld ? 'Togli' : 'Avvicina'}</button> ${name} ${tag.serial}, ${carried}</p></form>`;
    })
    .join('\n  ')}
</html>`;
