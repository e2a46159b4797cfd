import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { camera, CameraPreview } from '../../platform/camera';
import type { CameraFacing, CodeFormat } from '../../platform/camera/camera';
import { log } from '../../platform/log';
import { PosButton } from '../../ui/kit/controls/pos-button';
import { PosDialog } from '../../ui/kit/surfaces/pos-dialog';
import { PosText } from '../../ui/kit/text/pos-text';
import { colors, radius, spacing } from '../../ui/kit/theme';
import type { FormNotice } from '../company-data/company-data';
import { deviceFactory } from './camera-devices';
import { createCodeHandler } from './code-handler';
import type { ScannerDialogProps } from './invoicing-qr-scanner';

const QR_ONLY: readonly CodeFormat[] = ['qr-code'];
const HINT = 'Inquadra il QR dei dati di fatturazione, dall’app o dal cassetto fiscale dell’Agenzia delle Entrate.';

/** What stands in place of the picture. */
const WITHOUT_PICTURE = {
  asking: { tone: 'muted', text: 'Sto chiedendo il permesso di usare la fotocamera…' },
  denied: {
    tone: 'danger',
    text: 'La cassa non ha il permesso di usare la fotocamera. Concedilo dalle impostazioni di Android, poi riapri lo scanner; oppure compila i campi a mano.',
  },
  searching: { tone: 'muted', text: 'Sto cercando la fotocamera…' },
  none: { tone: 'danger', text: 'Questa cassa non ha una fotocamera utilizzabile: compila i campi a mano.' },
  failed: { tone: 'danger', text: 'La fotocamera non si è avviata: chiudi e riprova.' },
} as const satisfies Record<string, FormNotice>;

type Missing = keyof typeof WITHOUT_PICTURE;

/** One opening of the scanner. */
export function ScannerDialog({
  title = 'Scansiona il QR',
  hint = HINT,
  formats = QR_ONLY,
  ...wanted
}: ScannerDialogProps) {
  const [facing, missing, fail] = useCamera();
  const [notice, setNotice] = useState<FormNotice | null>(null);
  const [codes] = useState(() => createCodeHandler(wanted, setNotice));
  useLayoutEffect(() => codes.serve(wanted));
  const logReadingOnce = useReadingLog();
  return (
    <PosDialog
      visible
      title={title}
      scrollable={false}
      onDismiss={wanted.onDismiss}
      cancel={<PosButton label="Chiudi" variant="outlined" color="neutral" onPress={wanted.onDismiss} />}
      actions={missing === 'denied' && camera.openSettings && <SettingsButton open={camera.openSettings} />}
    >
      {missing ? (
        <PosText tone={WITHOUT_PICTURE[missing].tone}>{WITHOUT_PICTURE[missing].text}</PosText>
      ) : (
        <View style={styles.body}>
          <PosText variant="caption" tone="muted">
            {hint}
          </PosText>
          <View style={styles.frame}>
            <CameraPreview
              facing={facing!}
              formats={formats}
              onCode={codes.handle}
              onFailed={fail}
              onReadingFailed={logReadingOnce}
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

/** The camera to show, or what is missing for it. */
function useCamera(): [facing: CameraFacing | null, missing: Missing | null, fail: (error: unknown) => void] {
  const [permission, setPermission] = useState<'asking' | 'granted' | 'denied'>('asking');
  const [facing, setFacing] = useState<CameraFacing | 'none' | null>(null);
  const [hasFailed, setFailed] = useState(false);
  useEffect(() => {
    let isShown = true;
    const answer = (set: () => void) => isShown && set();
    deviceFactory()
      .then(([best = 'none' as const]) => answer(() => setFacing(best)))
      .catch((error) => {
        log.error('clienti: elenco delle fotocamere non letto', error);
        answer(() => setFacing('none'));
      });
    camera
      .requestPermission()
      .then((granted) => answer(() => setPermission(granted ? 'granted' : 'denied')))
      .catch((error) => {
        log.error('clienti: permesso della fotocamera non chiesto', error);
        answer(() => setPermission('denied'));
      });
    return () => {
      isShown = false;
    };
  }, []);
  const fail = (error: unknown) => {
    log.error('clienti: fotocamera non avviata', error);
    setFailed(true);
  };
  if (permission !== 'granted') return [null, permission, fail];
  if (facing === null) return [null, 'searching', fail];
  if (facing === 'none') return [null, 'none', fail];
  return [facing, hasFailed ? 'failed' : null, fail];
}

function useReadingLog(): (error: unknown) => void {
  const logged = useRef(false);
  return (error) => {
    if (!logged.current) log.error('clienti: lettura del QR non riuscita', error);
    logged.current = true;
  };
}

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
