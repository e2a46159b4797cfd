import type { RemoteWork } from '../../../../../api/operations/works/works';
import { contractLabel } from '../../../../../domain/works/labels/work-labels';
import { PosText } from '../../../../../ui/kit/text/pos-text';
import { SectionCard, type OnSectionLayout } from '../../section-kit/section-card';

interface ContrattoSectionProps {
  work: Pick<RemoteWork, 'contractId' | 'contract' | 'coveredHours'>;
  onLayout: OnSectionLayout;
}

export const ContrattoSection = ({ work, onLayout }: ContrattoSectionProps) => (
  <SectionCard title="Contratto" onLayout={onLayout}>
    {work.contractId === null ? (
      <PosText tone="muted">Nessun contratto collegato</PosText>
    ) : (
      <>
        <PosText>{contractLabel(work.contract) ?? 'Contratto collegato'}</PosText>
        {work.coveredHours !== null && <PosText tone="muted">Ore coperte: {work.coveredHours}</PosText>}
      </>
    )}
  </SectionCard>
);
