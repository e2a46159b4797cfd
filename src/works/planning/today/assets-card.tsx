import { StyleSheet, View } from 'react-native';
import type { PermissionKey } from '../../../domain/permission-keys';
import { PosButton } from '../../../ui/kit/controls/pos-button';
import { Row } from '../../../ui/kit/layout/row';
import type { IconName } from '../../../ui/kit/text/icon-glyphs';
import { PosIcon } from '../../../ui/kit/text/pos-icon';
import { PosText } from '../../../ui/kit/text/pos-text';
import { colors, spacing, stroke } from '../../../ui/kit/theme';
import { hasRoute, useShell } from '../../../ui/navigation/shell';
import { usePosNavigation } from '../../../ui/navigation/use-pos-navigation';
import { DetailCard } from '../../../ui/pages/detail/detail-card';
import { useAssetCounts, useNfcSupport } from './use-asset-facts';

interface AssetsCardProps {
  permissions: readonly PermissionKey[];
  /** Another one counts again. */
  reloadToken: number;
}

/** The ways to the assets that the house lends out, for whoever may scan them. */
export function AssetsCard({ permissions, ...card }: AssetsCardProps) {
  const mayWriteTags = permissions.includes('fleet.write');
  if (!mayWriteTags && !permissions.includes('workSelf.lines')) return null;
  return <Assets {...card} mayWriteTags={mayWriteTags} />;
}

function Assets({ reloadToken, mayWriteTags }: Omit<AssetsCardProps, 'permissions'> & { mayWriteTags: boolean }) {
  const navigation = usePosNavigation();
  const shell = useShell();
  const counts = useAssetCounts(reloadToken);
  const hasNfc = useNfcSupport();
  const scans = hasRoute(shell, 'AssetScan');
  const writes = mayWriteTags && hasNfc && hasRoute(shell, 'NfcTags');
  if (counts?.total === 0 || (!scans && !writes)) return null;
  return (
    <DetailCard>
      <Row center>
        <PosIcon name="package" tone="muted" size="title" />
        <PosText tone="muted">Beni</PosText>
      </Row>
      {scans && (
        <AssetRow
          title="Censimento"
          caption={counts && `${counts.found} di ${counts.total} trovati`}
          action="Scansiona"
          icon="scan-line"
          onPress={() => navigation.navigate('AssetScan', { mode: 'census' })}
        />
      )}
      {writes && (
        <AssetRow
          title="Tag NFC"
          caption={counts && `${counts.written} di ${counts.total} scritti`}
          action="Scrivi"
          icon="nfc"
          onPress={() => navigation.navigate('NfcTags')}
        />
      )}
      {scans && (
        <AssetRow
          title="Cerca un bene"
          caption="Inquadra il QR o avvicina il tag"
          action="Cerca"
          icon="search"
          onPress={() => navigation.navigate('AssetScan', { mode: 'lookup' })}
        />
      )}
    </DetailCard>
  );
}

interface AssetRowProps {
  title: string;
  caption: string | null;
  action: string;
  icon: IconName;
  onPress: () => void;
}

const AssetRow = ({ title, caption, action, icon, onPress }: AssetRowProps) => (
  <View style={styles.row}>
    <View style={styles.texts}>
      <PosText weight="medium">{title}</PosText>
      {caption && (
        <PosText variant="caption" tone="muted">
          {caption}
        </PosText>
      )}
    </View>
    <PosButton label={action} leadingIcon={icon} variant="soft" onPress={onPress} />
  </View>
);

/** With large letters the button goes below. */
const TEXTS_MIN_DP = 150;

const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    gap: spacing.md,
    paddingTop: spacing.sm,
    borderTopWidth: stroke.thin,
    borderTopColor: colors.hairlineSoft,
  },
  texts: { flex: 1, minWidth: TEXTS_MIN_DP },
});
