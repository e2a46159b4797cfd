import { Records } from '../records';

/** A file, from the moment somebody may send it; the id is its key. */
export interface FileRecord {
  readonly id: string;
  readonly contentType: string;
  readonly size: number;
  /** What the form that brings the file has to carry. */
  readonly uploadToken: string;
  /** Milliseconds; a form that comes later brings nothing. */
  readonly uploadUntil: number;
  readonly content: Uint8Array<ArrayBuffer> | null;
}

export const fileRecords = () => ({ files: new Records<FileRecord>() });
