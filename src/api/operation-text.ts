import { print, type DocumentNode } from 'graphql/language';

const printed = new WeakMap<DocumentNode, string>();

/** What goes on the wire for a document. An order carries its whole selection with every call, so the text is printed once. */
export function operationText(document: DocumentNode): string {
  let text = printed.get(document);
  if (text === undefined) {
    text = print(document);
    printed.set(document, text);
  }
  return text;
}
