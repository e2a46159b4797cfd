import { expect, test } from 'vitest';
import { chooseAlertPill, type AlertEntry } from './alert-entry';

const entry = (id: string, severity: AlertEntry['severity'], count = 1): AlertEntry => ({
  id,
  label: id,
  count,
  severity,
  icon: 'wifi-off',
  detail: null,
});

test.each([
  ['a danger before an earlier warning', [entry('a', 'warning'), entry('b', 'danger')], 'b', 1],
  ['the first of two dangers', [entry('a', 'danger', 2), entry('b', 'danger')], 'a', 1],
  ['the first warning where nothing is worse', [entry('a', 'warning', 3)], 'a', 0],
  ['nothing while all is well', [], undefined, undefined],
])('the pill shows %s', (_, entries, lead, extra) => {
  const chosen = chooseAlertPill(entries);
  expect([chosen?.lead.id, chosen?.extra]).toEqual([lead, extra]);
});
