import { isRecord, type JsonObject } from '../../json';
import { REGISTER_NODE_READER, registerLayoutBoxes, type RegisterNodeReader } from './boxes';
import { REGISTER_BUTTON_DEFAULTS, type RegisterButtonConfig, type RegisterButtonId } from './buttons';
import { arrayOf, isButtonId, REGISTER_RAW_NODE_READER } from './document/raw-nodes';
import type { NarrowElement, NarrowLayout, RegisterLayout } from './register-layout';

export const resolveNarrowLayout = (layout: RegisterLayout): NarrowLayout =>
  layout.narrow ?? deriveNarrowLayout(layout);

/** A phone's register for a business that drew only the wide one. */
export function deriveNarrowLayout({ root }: RegisterLayout): NarrowLayout {
  const leaves = inReadingOrder(root.children, REGISTER_NODE_READER);
  return arrange(new Set(leaves.map(({ type }) => type)), buttonsAmong(leaves));
}

/** The same for a document that nobody has read yet; its buttons keep whatever they hold. */
export function deriveNarrowRaw(value: unknown): NarrowLayout<JsonObject> {
  const root = isRecord(value) && isRecord(value.root) ? value.root : {};
  const leaves = inReadingOrder(arrayOf(root.children), REGISTER_RAW_NODE_READER).filter(isRecord);
  const buttons = leaves
    .filter(({ type }) => type === 'button')
    .map(({ type: _type, x: _x, y: _y, w: _w, h: _h, ...button }) => JSON.parse(JSON.stringify(button)) as JsonObject);
  return arrange(new Set(leaves.map(({ type }) => type)), buttons);
}

/** The wide register's buttons that the phone's own layout leaves out. */
export function missingButtonsInNarrow({ root, narrow }: RegisterLayout): RegisterButtonId[] {
  if (!narrow) return [];
  const shown = new Set(
    [narrow.top, ...narrow.tabs]
      .flatMap(({ elements }) => elements)
      .flatMap((element) => (element.type === 'buttons' ? element.buttons : []))
      .map(({ id }) => id),
  );
  return buttonsAmong(inReadingOrder(root.children, REGISTER_NODE_READER))
    .map(({ id }) => id)
    .filter((id) => !shown.has(id));
}

// A square on which rows and root columns are 100 dp, so that places compare exactly.
const READING_SQUARE = { widthDp: 1208, heightDp: 1208 };

const inReadingOrder = <Node>(nodes: readonly Node[], reader: RegisterNodeReader<Node>): Node[] =>
  registerLayoutBoxes(nodes, READING_SQUARE, reader)
    .sort((a, b) => a.box.topDp - b.box.topDp || a.box.leftDp - b.box.leftDp)
    .map(({ node }) => node);

const buttonsAmong = (leaves: readonly { type: string; button?: RegisterButtonConfig }[]): RegisterButtonConfig[] =>
  leaves.flatMap(({ button }) => button ?? []);

const ORDER_PIECES = ['lines', 'table', 'total', 'send'];

const takesPayment = ({ id }: { id?: unknown }) => isButtonId(id) && REGISTER_BUTTON_DEFAULTS[id].payment;

function arrange<Button extends { id?: unknown }>(
  types: ReadonlySet<unknown>,
  buttons: readonly Button[],
): NarrowLayout<Button> {
  const piece = (type: 'menu' | 'keypad' | 'courses'): NarrowElement<Button>[] => (types.has(type) ? [{ type }] : []);
  const box = (size: 'small' | 'large', content: readonly Button[]): NarrowElement<Button>[] =>
    content.length > 0 ? [{ type: 'buttons', size, buttons: content }] : [];

  const order: NarrowElement<Button>[] = ORDER_PIECES.some((type) => types.has(type)) ? [{ type: 'order' }] : [];
  const bar = box(
    'small',
    buttons.filter((button) => !takesPayment(button)),
  );
  const payment = [...piece('keypad'), ...box('large', buttons.filter(takesPayment))];
  const tabs = [{ label: 'Categorie', elements: [...piece('courses'), ...piece('menu')] }];
  if (payment.length > 0) tabs.push({ label: types.has('keypad') ? 'Tastierino' : 'Pulsanti', elements: payment });
  return { top: { elements: [...order, ...bar] }, tabs };
}
