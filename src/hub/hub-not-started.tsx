import { PosText } from '../ui/kit/text/pos-text';
import { DetailCard } from '../ui/pages/detail/detail-card';

export const HubNotStarted = () => (
  <DetailCard>
    <PosText weight="medium">{"L'hub non è avviato su questo dispositivo"}</PosText>
    <PosText tone="muted">
      La cassa non ha ancora una sede, una cassa e un archivio locale: esci dalla sala con la ✕ e riscegli sede e
      terminale.
    </PosText>
  </DetailCard>
);
