import { listOf, numberOrNull, text } from '../../fields-of';
import { operation } from '../../operation';

/** The hours of whoever asks, on all works. */
export const PosMyWorkSegmentsDocument = operation<{ locationId: string; from: string; to: string }>(
  'query PosMyWorkSegments($locationId: ID!, $from: DateTime!, $to: DateTime!)',
)({
  myWorkSegments: listOf({
    $: 'locationId: $locationId, from: $from, to: $to',
    id: text,
    workId: text,
    workNumber: numberOrNull,
    startAt: text,
    endAt: text,
  }),
});
