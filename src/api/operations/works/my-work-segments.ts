import { operation } from '../../operation';

export interface MyWorkSegment {
  id: string;
  workId: string;
  workNumber: number | null;
  startAt: string;
  endAt: string;
}

/** The hours of whoever asks, on all works. */
export const PosMyWorkSegmentsDocument = operation<
  { myWorkSegments: MyWorkSegment[] },
  { locationId: string; from: string; to: string }
>('query PosMyWorkSegments($locationId: ID!, $from: DateTime!, $to: DateTime!)', {
  myWorkSegments: {
    $: 'locationId: $locationId, from: $from, to: $to',
    id: true,
    workId: true,
    workNumber: true,
    startAt: true,
    endAt: true,
  },
});
