import { useLayoutEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { camera, CameraPreview } from '../../platform/camera';
import type { CodeFormat } from '../../platform/camera/camera';
import { log } from '../../platform/log';
import { CAMERA_TEXTS, useCamera, type CameraFailure, type CameraProblem } from '../../ui/camera/use-camera';
import { PosButton } from '../../ui/kit/controls/pos-button';
import { PosDialog } from '../../ui/kit/surfaces/pos-dialog';
import { PosText } from '../../ui/kit/text/pos-text';
import { colors, radius, spacing } from '../../ui/kit/theme';
import type { FormNotice } from '../company-data/company-data';
import { createCodeHandler } from './code-handler';
import type { ScannerDialogProps } from './invoicing-qr-scanner';

const QR_ONLY: readonly CodeFormat[] = ['qr-code'];
const HINT = 'Inquadra il QR dei dati di fatturazione, dall’app o dal cassetto fiscale dell’Agenzia delle Entrate.';

/** What stands in place of the picture. */
const WITHOUT_PICTURE = {
  asking: { tone: 'muted', text: CAMERA_TEXTS.asking },
  denied: {
    tone: 'danger',
    text: 'La cassa non ha il permesso di usare la fotocamera. Concedilo dalle impostazioni di Android, poi riapri lo scanner; oppure compila i campi a mano.',
  },
  searching: { tone: 'muted', text: CAMERA_TEXTS.searching },
  none: { tone: 'danger', text: 'Questa cassa non ha una fotocamera utilizzabile: compila i campi a mano.' },
  failed: { tone: 'danger', text: CAMERA_TEXTS.failed },
} as const satisfies Record<CameraProblem, FormNotice>;

const note = (failure: CameraFailure, error: unknown) => log.error(`clienti: ${failure}`, error);

/** One opening of the scanner. */
export function ScannerDialog({
  title = 'Scansiona il QR',
  hint = HINT,
  formats = QR_ONLY,
  ...wanted
}: ScannerDialogProps) {
  const { problem, facing, onFailed, onReadingFailed } = useCamera(note);
  const [notice, setNotice] = useState<FormNotice | null>(null);
  const [codes] = useState(() => createCodeHandler(wanted, setNotice));
  useLayoutEffect(() => codes.serve(wanted));
  return (
    <PosDialog
      visible
      title={title}
      scrollable={false}
      onDismiss={wanted.onDismiss}
      cancel={<PosButton label="Chiudi" variant="outlined" color="neutral" onPress={wanted.onDismiss} />}
      actions={problem === 'denied' && camera.openSettings && <SettingsButton open={camera.openSettings} />}
    >
      {problem ? (
        <PosText tone={WITHOUT_PICTURE[problem].tone}>{WITHOUT_PICTURE[problem].text}</PosText>
      ) : (
        <View style={styles.body}>
          <PosText variant="caption" tone="muted">
            {hint}
          </PosText>
          <View style={styles.frame}>
            <CameraPreview
              facing={facing}
              formats={formats}
              onCode={codes.handle}
              onFailed={onFailed}
              onReadingFailed={onReadingFailed}
              style={StyleSheet.absoluteFill}
            />
          </View>
          {notice && (
            <PosText tone={notice.tone} accessibilityLiveRegion="polite">
              {notice.text}
            </PosText>
          )}
        </View>
      )}
    </PosDialog>
  );
}

const SettingsButton = ({ open }: { open: () => Promise<void> }) => (
  <PosButton
    label="Apri le impostazioni"
    onPress={() => {
      open().catch((error) => log.error('clienti: impostazioni di Android non aperte', error));
    }}
  />
);

const styles = StyleSheet.create({
  body: { gap: spacing.sm, flexShrink: 1 },
  frame: {
    width: '100%',
    // A phone on its side has less height.
    flexShrink: 1,
    aspectRatio: 16 / 9,
    overflow: 'hidden',
    borderRadius: radius.lg,
    backgroundColor: colors.ink,
  },
});
