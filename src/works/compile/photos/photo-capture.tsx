import { useRef, useState } from 'react';
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { camera, CameraPreview } from '../../../platform/camera';
import type { CameraShutter } from '../../../platform/camera/camera';
import { log } from '../../../platform/log';
import { diskTextOr } from '../../../store/db/disk-error';
import { CAMERA_TEXTS, useCamera, type CameraFailure } from '../../../ui/camera/use-camera';
import { PosButton } from '../../../ui/kit/controls/pos-button';
import { Stack } from '../../../ui/kit/layout/stack';
import { PosDialog } from '../../../ui/kit/surfaces/pos-dialog';
import { PosText } from '../../../ui/kit/text/pos-text';
import { colors, radius } from '../../../ui/kit/theme';
import type { WorkGestures } from '../../data/gestures/work-gestures';
import { keepFieldMediaFile } from '../../data/media/field-media-files';
import { attachFile, dropFile } from '../keep-media';
import { useWhileOpen } from '../while-open';

interface PhotoCaptureProps {
  workId: string;
  gestures: WorkGestures;
  /** The picture is kept and on its way to the cloud. */
  onSaved: (mediaId: string) => void;
  onClose: () => void;
}

const SEARCHING = { tone: 'muted', text: CAMERA_TEXTS.searching } as const;
const NO_CAMERA = { tone: 'danger', text: 'Questo dispositivo non ha una fotocamera utilizzabile.' } as const;

const WITHOUT_PICTURE = {
  asking: SEARCHING,
  searching: SEARCHING,
  denied: { tone: 'danger', text: 'Serve il permesso per la fotocamera: aprilo dalle impostazioni.' },
  none: NO_CAMERA,
  failed: NO_CAMERA,
} as const;

const note = (_failure: CameraFailure, error: unknown) => log.warn('foto: fotocamera non pronta', error);

/** Takes one picture of a work. Its owner shows it for as long as it is open. */
export function PhotoCapture({ workId, gestures, onSaved, onClose }: PhotoCaptureProps) {
  const { problem, facing, onFailed } = useCamera(note);
  const shutter = useRef<CameraShutter>(null);
  const owner = useWhileOpen({ gestures, onSaved, onClose });
  const [isSaving, setSaving] = useState(false);
  const [failure, setFailure] = useState<string | null>(null);
  const { height } = useWindowDimensions();

  async function shoot(): Promise<void> {
    if (isSaving || !shutter.current) return;
    setSaving(true);
    setFailure(null);
    try {
      const file = await keepFieldMediaFile(await shutter.current.takePhoto(), 'jpg');
      const open = owner.current;
      if (!open) return void (file && dropFile(file));
      if (!file) return setFailure('La foto non è stata salvata sul telefono: libera spazio e riprova.');
      const media = { contentType: 'image/jpeg', assetType: 'CHECKLIST_PHOTO' } as const;
      attachFile(open.gestures, workId, file, media, open.onSaved);
      open.onClose();
    } catch (error) {
      log.warn('foto: scatto non riuscito', error);
      setFailure(diskTextOr(error, 'Lo scatto non è riuscito: riprova.'));
    } finally {
      setSaving(false);
    }
  }

  const notReady = problem && 'La fotocamera non è pronta.';
  return (
    <PosDialog
      visible
      title="Scatta una foto"
      scrollable={false}
      onDismiss={onClose}
      cancel={<PosButton label="Annulla" variant="outlined" color="neutral" onPress={onClose} />}
      actions={
        problem === 'denied' ? (
          camera.openSettings && <SettingsButton open={camera.openSettings} />
        ) : (
          <PosButton
            label="Scatta"
            disabledReason={isSaving ? 'Sto salvando…' : notReady}
            onPress={() => void shoot()}
          />
        )
      }
    >
      <Stack>
        {problem === null ? (
          <View style={[styles.frame, { maxHeight: height / 2 }]}>
            <CameraPreview ref={shutter} facing={facing} onFailed={onFailed} style={StyleSheet.absoluteFill} />
          </View>
        ) : (
          <PosText tone={WITHOUT_PICTURE[problem].tone}>{WITHOUT_PICTURE[problem].text}</PosText>
        )}
        {failure && <PosText tone="danger">{failure}</PosText>}
      </Stack>
    </PosDialog>
  );
}

const SettingsButton = ({ open }: { open: () => Promise<void> }) => (
  <PosButton
    label="Impostazioni"
    onPress={() => {
      open().catch((error) => log.warn('foto: impostazioni non aperte', error));
    }}
  />
);

const styles = StyleSheet.create({
  frame: {
    width: '100%',
    aspectRatio: 0.75,
    alignSelf: 'center',
    overflow: 'hidden',
    borderRadius: radius.lg,
    backgroundColor: colors.ink,
  },
});
