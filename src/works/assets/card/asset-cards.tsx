import { StyleSheet, View } from 'react-native';
import type { AssetDetail, AssetHistoryEntry } from '../../../api/operations/works/assets';
import { dayHeading } from '../../../domain/works/labels/day-labels';
import { whenLabel } from '../../../domain/works/labels/time-labels';
import { Row } from '../../../ui/kit/layout/row';
import { PosText } from '../../../ui/kit/text/pos-text';
import { spacing } from '../../../ui/kit/theme';
import { DetailCard } from '../../../ui/pages/detail/detail-card';
import { useNow } from '../../detail/use-now';
import { placementText } from './asset-card-state';
import { historyLine } from './history-line';

interface AssetCardsProps {
  asset: AssetDetail;
  /** Where somebody has just taken it, which the cloud may not have heard yet. */
  placedAt: string | null;
  history: readonly AssetHistoryEntry[] | null;
  timeZone: string;
}

/** What the cloud knows of an asset. */
export function AssetCards({ asset, placedAt, history, timeZone }: AssetCardsProps) {
  const { placement } = asset;
  const now = useNow(asset);
  const work = asset.currentWork ?? asset.nextWork;
  return (
    <>
      <DetailCard title="Dove si trova">
        <PosText weight="medium">{placedAt ?? placementText(placement)}</PosText>
        {placedAt === null && placement && <Caption text={`da ${dayHeading(placement.placedOn)}`} />}
      </DetailCard>
      <DetailCard title="Oggi su questo bene">
        {work ? (
          <>
            <PosText weight="medium">{work.title?.trim() || 'Intervento'}</PosText>
            <Caption text={whenLabel(work.plannedStartAt, now, timeZone)} />
          </>
        ) : (
          <PosText tone="muted">Nessun intervento in programma</PosText>
        )}
      </DetailCard>
      {history && (
        <DetailCard title="Storico">
          {history.length === 0 && <PosText tone="muted">Ancora niente</PosText>}
          {history.map((entry, index) => (
            <HistoryRow key={index} entry={entry} timeZone={timeZone} />
          ))}
        </DetailCard>
      )}
    </>
  );
}

function HistoryRow({ entry, timeZone }: { entry: AssetHistoryEntry; timeZone: string }) {
  const { title, detail, day } = historyLine(entry, timeZone);
  return (
    <Row style={styles.row}>
      <View style={styles.texts}>
        <PosText>{title}</PosText>
        {detail && <Caption text={detail} />}
      </View>
      <Caption text={day} />
    </Row>
  );
}

const Caption = ({ text }: { text: string }) => (
  <PosText variant="caption" tone="muted">
    {text}
  </PosText>
);

const styles = StyleSheet.create({
  row: { paddingVertical: spacing.xs },
  texts: { flex: 1 },
});
