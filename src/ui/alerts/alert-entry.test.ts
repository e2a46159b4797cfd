import { expect, test } from 'vitest';
import { chooseAlertPill, type AlertEntry } from './alert-entry';

const entry = (id: AlertEntry['id'], severity: AlertEntry['severity'], count = 1): AlertEntry => ({
  id,
  label: id,
  count,
  severity,
  icon: 'wifi-off',
  detail: null,
});

test.each([
  ['a danger before an earlier warning', [entry('hub', 'warning'), entry('offline', 'danger')], 'offline', 1],
  ['the first of two dangers', [entry('hub', 'danger', 2), entry('offline', 'danger')], 'hub', 1],
  [
    'what stands still before any question',
    [entry('hub', 'danger'), { ...entry('offline', 'danger'), standsStill: true }],
    'offline',
    1,
  ],
  ['the first warning where nothing is worse', [entry('hub', 'warning', 3)], 'hub', 0],
  ['nothing while all is well', [], undefined, undefined],
])('the pill shows %s', (_, entries, lead, extra) => {
  const chosen = chooseAlertPill(entries);
  expect([chosen?.lead.id, chosen?.extra]).toEqual([lead, extra]);
});
