import type { RemoteWork } from '../../../../../api/operations/works/works';
import { PosText } from '../../../../../ui/kit/text/pos-text';
import { priorityLabel } from '../../../../planning/create/model/create-texts';
import { Labeled } from '../../section-kit/labeled';
import { SectionCard, type OnSectionLayout } from '../../section-kit/section-card';

interface PrioritaSectionProps {
  work: Pick<RemoteWork, 'priority' | 'tagIds'>;
  /** Null until they are read. */
  tagNames: readonly string[] | null;
  onLayout: OnSectionLayout;
}

export const PrioritaSection = ({ work: { priority, tagIds }, tagNames, onLayout }: PrioritaSectionProps) => (
  <SectionCard title="Priorità e tag" onLayout={onLayout}>
    <Labeled label="Priorità">
      <PosText>{priorityLabel(priority)}</PosText>
    </Labeled>
    {tagIds.length > 0 && (
      <Labeled label="Tag">
        <PosText>{tagNames?.join(', ') || `${tagIds.length} tag`}</PosText>
      </Labeled>
    )}
  </SectionCard>
);
