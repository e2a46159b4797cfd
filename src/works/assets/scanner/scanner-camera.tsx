import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { camera, CameraPreview } from '../../../platform/camera';
import type { CodeFormat } from '../../../platform/camera/camera';
import { log } from '../../../platform/log';
import { CAMERA_TEXTS, useCamera, type CameraFailure, type CameraProblem } from '../../../ui/camera/use-camera';
import { PosButton } from '../../../ui/kit/controls/pos-button';
import { SCAN_FRAME_DP } from '../../../ui/kit/sizes';
import { PosText } from '../../../ui/kit/text/pos-text';
import { colors, radius, spacing } from '../../../ui/kit/theme';

const QR_ONLY: readonly CodeFormat[] = ['qr-code'];

const PROBLEMS: Record<CameraProblem, string> = {
  ...CAMERA_TEXTS,
  denied: 'Serve il permesso della fotocamera. Puoi anche scrivere il codice o avvicinare il tag.',
  none: 'Nessuna fotocamera: scrivi il codice o avvicina il tag.',
};

const note = (failure: CameraFailure, error: unknown) => log.error(`beni: ${failure}`, error);

/** Reads labels for as long as it is shown. */
export function ScannerCamera({ onRead }: { onRead: (text: string) => void }) {
  const { problem, facing, onFailed, onReadingFailed } = useCamera(note);
  if (problem) {
    return (
      <View style={styles.problem}>
        <PosText tone="onInkSoft" style={styles.text}>
          {PROBLEMS[problem]}
        </PosText>
        {problem === 'denied' && camera.openSettings && <SettingsButton open={camera.openSettings} />}
      </View>
    );
  }
  return (
    <>
      <CameraPreview
        facing={facing}
        formats={QR_ONLY}
        onCode={(text) => text !== '' && onRead(text)}
        onFailed={onFailed}
        onReadingFailed={onReadingFailed}
        style={StyleSheet.absoluteFill}
      />
      <Viewfinder />
    </>
  );
}

function Viewfinder() {
  const [area, setArea] = useState({ width: 0, height: 0 });
  const room = Math.min(area.width, area.height) - 2 * spacing.md;
  const side = Math.max(0, Math.min(SCAN_FRAME_DP, room));
  return (
    <View style={styles.around} onLayout={({ nativeEvent }) => setArea(nativeEvent.layout)}>
      <View style={[styles.frame, { width: side, height: side }]} />
    </View>
  );
}

const SettingsButton = ({ open }: { open: () => Promise<void> }) => (
  <PosButton
    label="Impostazioni"
    variant="onDark"
    onPress={() => {
      open().catch((error) => log.error('beni: impostazioni non aperte', error));
    }}
  />
);

const styles = StyleSheet.create({
  problem: { flex: 1, alignItems: 'center', justifyContent: 'center', gap: spacing.md, padding: spacing.lg },
  text: { textAlign: 'center' },
  around: { ...StyleSheet.absoluteFill, alignItems: 'center', justifyContent: 'center', pointerEvents: 'none' },
  frame: { borderWidth: 3, borderColor: colors.onAccent, borderRadius: radius.lg },
});
