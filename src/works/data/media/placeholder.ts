import { isRecord } from '../../../domain/json';
import type { MediaPlaceholder } from '../../../domain/works/field-work';

export const mediaPlaceholder = (mediaId: string): MediaPlaceholder => ({ $media: mediaId });

export const isMediaPlaceholder = (value: unknown): value is MediaPlaceholder =>
  isRecord(value) && Object.keys(value).length === 1 && typeof value.$media === 'string';
