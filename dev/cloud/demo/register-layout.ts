/*
 * Describes one arrangement of the register screen and serialises it as the layout record of a
 * location. The helpers at, piece and button turn positional numbers into the named coordinates
 * that the JSON holds. The nested container counts its coordinates from its own corner, not from
 * the screen's.
 */
import type { RegisterButtonId } from '../../../src/domain/register/layout/buttons';
import type { RegisterPieceType } from '../../../src/domain/register/layout/pieces';
import type { RegisterLayoutRecord } from '../catalogue/records';

/**
 * In grid cells. On the root, courses take column 0, the menu 1 to 6 and the container 7 to 11,
 * over 12 rows. Inside the container the columns run from 0 to 11 again, although it is 5 wide
 * outside.
 */
type Place = readonly [x: number, y: number, w: number, h: number];

const at = ([x, y, w, h]: Place) => ({ x, y, w, h });
const piece = (type: RegisterPieceType, ...place: Place) => ({ type, ...at(place) });
const button = (id: RegisterButtonId, ...place: Place) => ({ type: 'button', id, ...at(place) });

/** A house that serves by courses: they stand beside the menu, and the payments are large. */
const BY_COURSES = {
  version: 2,
  root: {
    children: [
      piece('courses', 0, 0, 1, 7),
      button('scan', 0, 7, 1, 1),
      { ...button('modifiers', 0, 8, 1, 1), label: 'Varianti' },
      button('note', 0, 9, 1, 1),
      button('search', 0, 10, 1, 1),
      button('clear_order', 0, 11, 1, 1),
      piece('menu', 1, 0, 6, 12),
      {
        type: 'container',
        ...at([7, 0, 5, 12]),
        children: [
          piece('table', 0, 0, 6, 1),
          button('covers', 6, 0, 3, 1),
          button('prebill', 9, 0, 3, 1),
          piece('lines', 0, 1, 12, 5),
          piece('total', 0, 6, 8, 1),
          piece('send', 8, 6, 4, 1),
          piece('keypad', 0, 7, 6, 5),
          button('mode_amount', 6, 7, 2, 1),
          button('mode_quantity', 6, 8, 2, 1),
          button('mode_percent', 6, 9, 2, 1),
          button('mode_discount', 6, 10, 2, 1),
          button('coupon', 6, 11, 2, 1),
          button('card', 8, 7, 4, 2),
          button('cash', 8, 9, 4, 2),
          button('subtotal', 8, 11, 2, 1),
          button('checkout', 10, 11, 2, 1),
        ],
      },
    ],
  },
  appearance: { buttonStyle: { payment: 'filled', modes: 'soft' } },
};

/**
 * The layout is stored as text, and terminalId is null because it names no particular terminal.
 */
export const registerLayoutsOf = (locationId: string): RegisterLayoutRecord[] => [
  { id: `${locationId}-layout`, locationId, terminalId: null, layoutJson: JSON.stringify(BY_COURSES) },
];
