import { compareItalian } from '../../../domain/catalogue/italian-order';
import { compareText } from '../../../domain/text-order';

export interface WorkTag {
  id: string;
  name: string;
}

export const compareWorkTags = (a: WorkTag, b: WorkTag) => compareItalian(a.name, b.name) || compareText(a.id, b.id);

export const sortWorkTags = <Tag extends WorkTag>(tags: readonly Tag[]) => [...tags].sort(compareWorkTags);
