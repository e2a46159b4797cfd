import { AssetDetailScreen } from './card/asset-detail-screen';
import { AssetFaultScreen } from './fault/asset-fault-screen';
import { AssetScanScreen } from './scan/asset-scan-screen';
import { NfcTagsScreen } from './tags/nfc-tags-screen';

/** Every page of the assets. */
export const ASSET_SCREENS = {
  AssetScan: AssetScanScreen,
  AssetDetail: AssetDetailScreen,
  AssetFault: AssetFaultScreen,
  NfcTags: NfcTagsScreen,
};
