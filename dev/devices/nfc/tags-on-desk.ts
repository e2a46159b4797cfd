/*
 * Serves a page with a button for each tag, and puts the chosen tag on the phone's field or takes
 * it away. A request without "tag" draws the page; one with it changes the field and is sent back
 * to the page. Other paths are left to the caller.
 */
import type { IncomingMessage, ServerResponse } from 'node:http';
import { sendDeskPage } from '../../web/desk-page';
import { createTag, type NfcField, type Tag } from './nfc-field';

/** Where somebody holds tags to the phone. */
export const TAGS_PAGE = '/tag';

/** The tags that lie on the desk beside the phone: most are as good as new. */
export function createTagsOnDesk(phone: NfcField) {
  // Made once, so what the phone writes on a tag is still there at the next request.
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
        sendDeskPage(response, { title: 'Tag NFC', body: ['<h1>Tag NFC</h1>', ...drawTags(tags, phone.held())] });
        return true;
      }
      // An empty value means take away; without the -1 it would become 0 and pick the first tag.
      const chosen = tags[Number(held || -1)];
      if (chosen) phone.hold(chosen.tag);
      else phone.takeAway();
      response.writeHead(303, { Location: TAGS_PAGE }).end();
      return true;
    },
  };
}

const drawTags = (tags: readonly { name: string; tag: Tag }[], held: Tag | null) =>
  tags.map(({ name, tag }, index) => {
    const isHeld = tag === held;
    // Drops quotes and angle brackets, among others, before the address goes into the markup.
    const carried = tag.url === null ? 'vuoto' : tag.url.replace(/[^\w.:/-]/g, '');
    return `<form action="${TAGS_PAGE}"><input type="hidden" name="tag" value="${isHeld ? '' : index}">
  <p><button>${isHeld ? 'Togli' : 'Avvicina'}</button> ${name} ${tag.serial}, ${carried}</p></form>`;
  });
