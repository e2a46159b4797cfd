import type { FieldSegment, FieldWork } from '../../../../domain/works/field-work';

/** What a correction changes of somebody's hours; null clears. */
export type SegmentChange = Partial<Pick<FieldSegment, 'startAt' | 'endAt' | 'workProductId' | 'note'>>;

export const withSegment = (work: FieldWork, segment: FieldSegment): FieldWork =>
  withSegments(work, [...othersThan(work, segment.id), segment]);

export const withSegmentPatched = (work: FieldWork, id: string, change: SegmentChange): FieldWork =>
  withSegments(
    work,
    work.segments.map((segment) => (segment.id === id ? { ...segment, ...change } : segment)),
  );

export const withoutSegment = (work: FieldWork, id: string): FieldWork => withSegments(work, othersThan(work, id));

const othersThan = (work: FieldWork, id: string) => work.segments.filter((segment) => segment.id !== id);

const withSegments = (work: FieldWork, segments: readonly FieldSegment[]): FieldWork => ({
  ...work,
  segments,
  totalSeconds: segments.reduce((total, segment) => total + secondsOf(segment), 0),
});

const secondsOf = ({ startAt, endAt }: FieldSegment): number =>
  Math.max(0, Math.round((Date.parse(endAt) - Date.parse(startAt)) / 1000));
