import { expect, test } from 'vitest';
import { canLinkToCategory, nextPositionInCategory } from './category-links';

test('a new product goes to the end of its own category', () => {
  const links = [0, 4, 2].map((position) => ({ categoryId: 'drinks', position }));
  expect(nextPositionInCategory(links, 'drinks')).toBe(5);
  expect(nextPositionInCategory(links, 'desserts')).toBe(0);
});

test.each([
  [{}, true],
  [{ sellable: false }, false],
  [{ type: 'cover' }, false],
  [{ type: 'course_marker' }, false],
  [{ archivedAt: '2026-01-05T10:00:00Z' }, false],
])('%j on an ordinary product: may stand in a category %s', (change, allowed) => {
  expect(canLinkToCategory({ sellable: true, type: 'simple', archivedAt: null, ...change })).toBe(allowed);
});
