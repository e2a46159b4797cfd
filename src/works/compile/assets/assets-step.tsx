import { useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { PosButton } from '../../../ui/kit/controls/pos-button';
import { useDoubleTapShield } from '../../../ui/kit/double-tap-shield';
import { useIsLow } from '../../../ui/kit/screen-class';
import { DETAIL_ACTION_DP } from '../../../ui/kit/sizes';
import { PosDialog } from '../../../ui/kit/surfaces/pos-dialog';
import { Screen } from '../../../ui/kit/surfaces/screen';
import { PosText } from '../../../ui/kit/text/pos-text';
import { colors, spacing } from '../../../ui/kit/theme';
import { SCAN_WARNING_TEXT } from '../../data/assets/judge-scan';
import type { PickableCustomer } from '../../planning/customers/picker/local-customers';
import type { CompileStepProps } from '../step-props';
import { AssetPage } from './asset-page';
import type { AssetScannerView } from './asset-scanner-props';
import { DestinationPicker } from './destination-picker';
import { destinationOf, destinationView } from './destinations';
import { readingText } from './reading-progress';
import { useAssetReading, type OpenAsset } from './use-asset-reading';

type AssetsStepProps = CompileStepProps & { Scanner: AssetScannerView };
type Reading = ReturnType<typeof useAssetReading>;

/** Finds the assets of the work by their labels, and takes down what there is to say about each. */
export function AssetsStep({ Scanner, ...step }: AssetsStepProps) {
  const reading = useAssetReading(step);
  /** Those that assets are taken to, the last one first: the work may not know them. */
  const [picked, setPicked] = useState<readonly PickableCustomer[]>([]);
  return reading.open ? (
    <ReadAsset
      key={reading.open.assetId}
      step={step}
      reading={reading}
      asset={reading.open}
      customers={[...picked, ...step.customers]}
      onPicked={(customer) => setPicked([customer, ...picked])}
    />
  ) : (
    <ScannerPage Scanner={Scanner} step={step} reading={reading} />
  );
}

interface PageProps {
  step: CompileStepProps;
  reading: Reading;
}

function ScannerPage({ Scanner, step, reading }: PageProps & { Scanner: AssetScannerView }) {
  const { stepNumber, stepCount } = step;
  const { progress, lastSaved, warning } = reading;
  const { done, expected, left } = progress;
  const allDone = expected > 0 && left.length === 0;
  const shield = useDoubleTapShield('scanner', null);
  const isLow = useIsLow();
  const head = (
    <View style={styles.head}>
      <PosText variant="caption" tone="muted">
        Passo {stepNumber} di {stepCount} · Beni
      </PosText>
      {lastSaved && <PosText weight="bold">{lastSaved.code} salvato</PosText>}
      <PosText tone={allDone ? 'default' : 'muted'}>
        {readingText(progress, lastSaved !== null, stepNumber, stepCount)}
      </PosText>
      <PosText variant="caption" tone="muted">
        Beni {done} di {expected}
      </PosText>
    </View>
  );
  const scanner = (
    <View style={styles.scanner}>
      <Scanner
        onScan={reading.read}
        onClose={step.onBack ?? step.onExit}
        paused={warning !== null || allDone}
        progress={isLow ? undefined : { done, expected }}
        hideFinish
      />
    </View>
  );
  const foot = (
    <View style={styles.foot}>
      <PosButton
        label={allDone ? 'Avanti' : 'Fine'}
        {...(!allDone && ({ color: 'neutral', variant: 'outlined' } as const))}
        onPress={step.onNext}
        style={styles.onward}
      />
    </View>
  );
  return (
    <Screen belowBar style={shield}>
      {/* The scanner keeps its place: whoever turns the phone while typing a code goes on typing. */}
      <View style={[styles.page, isLow && styles.beside]}>
        {!isLow && head}
        {scanner}
        {isLow ? (
          <View style={styles.side}>
            <ScrollView>{head}</ScrollView>
            {foot}
          </View>
        ) : (
          foot
        )}
      </View>
      {warning && <WarningDialog {...warning} onClose={reading.dropWarning} onGoOn={reading.readAnyway} />}
    </Screen>
  );
}

type WarningDialogProps = NonNullable<Reading['warning']> & {
  onClose: () => void;
  onGoOn: (asset: OpenAsset) => void;
};

const WarningDialog = ({ reason, asset, onClose, onGoOn }: WarningDialogProps) => (
  <PosDialog
    visible
    {...SCAN_WARNING_TEXT[reason]}
    onDismiss={onClose}
    cancel={<PosButton label="Chiudi" variant="outlined" color="neutral" onPress={onClose} />}
    actions={asset && <PosButton label="Continua" onPress={() => onGoOn(asset)} />}
  />
);

interface ReadAssetProps extends PageProps {
  asset: OpenAsset;
  customers: readonly PickableCustomer[];
  onPicked: (customer: PickableCustomer) => void;
}

function ReadAsset({ step, reading, asset, customers, onPicked }: ReadAssetProps) {
  const { work, gestures, caps } = step;
  const { assetId } = asset;
  const [isPicking, setPicking] = useState(false);
  const destination = destinationOf(work, assetId);
  const total = Math.max(work.expectedAssets.length, 1);
  const { through } = reading.progress;
  const index = Math.min(through.size + (through.has(assetId) ? 0 : 1), total);
  return (
    <>
      <AssetPage
        {...asset}
        work={work}
        gestures={gestures}
        destination={destination && destinationView(destination, work, customers)}
        onChangeDestination={caps.lines ? () => setPicking(true) : undefined}
        position={{ index, total }}
        stepNumber={step.stepNumber}
        stepCount={step.stepCount}
        onSaved={() => reading.close(true)}
        onDirty={step.onDirty}
        onCancel={() => reading.close(false)}
      />
      {isPicking && (
        <DestinationPicker
          work={work}
          office={caps.officeCustomers}
          onPick={(given, customer) => {
            setPicking(false);
            if (customer) onPicked(customer);
            gestures.setAssetDestination({ workId: work.id, assetId, destination: given });
          }}
          onCancel={() => setPicking(false)}
        />
      )}
    </>
  );
}

const SIDE_DP = 240;

const styles = StyleSheet.create({
  page: { flex: 1 },
  beside: { flexDirection: 'row' },
  side: { width: SIDE_DP },
  head: { gap: 2, padding: spacing.md },
  scanner: { flex: 1, backgroundColor: colors.ink },
  foot: { paddingHorizontal: spacing.md, paddingVertical: spacing.sm + 4 },
  onward: { minHeight: DETAIL_ACTION_DP },
});
