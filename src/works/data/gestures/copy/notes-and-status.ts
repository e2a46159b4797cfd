import type { FieldExtension, FieldNote, FieldWork } from '../../../../domain/works/field-work';

type WrittenNote = Pick<FieldNote, 'id' | 'body' | 'inReport' | 'createdAt'>;

export const withNote = (work: FieldWork, note: WrittenNote): FieldWork => ({
  ...work,
  notes: [...work.notes.filter(({ id }) => id !== note.id), { ...note, authorUserId: null, authorName: null }],
});

export const withSignerName = (work: FieldWork, customerSignerName: string): FieldWork => ({
  ...work,
  customerSignerName,
});

export const withStatus = (work: FieldWork, status: FieldWork['status']): FieldWork => ({ ...work, status });

type RequestedExtension = Pick<FieldExtension, 'id' | 'reason' | 'note' | 'requestedAt'>;

export const withExtensionRequest = (work: FieldWork, request: RequestedExtension): FieldWork => ({
  ...work,
  deadlineExtensions: [
    ...work.deadlineExtensions,
    { ...request, status: 'REQUESTED', newDeadlineAt: null, decidedAt: null },
  ],
});
