import { useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { log } from '../../../platform/log';
import { SignaturePad } from '../../../platform/signature-pad';
import type { SignaturePadHandle } from '../../../platform/signature-pad/signature-pad';
import { PosButton } from '../../../ui/kit/controls/pos-button';
import { DETAIL_ACTION_DP } from '../../../ui/kit/sizes';
import { PosModal } from '../../../ui/kit/surfaces/pos-modal';
import { Screen } from '../../../ui/kit/surfaces/screen';
import { PosText } from '../../../ui/kit/text/pos-text';
import { colors, radius, spacing, stroke } from '../../../ui/kit/theme';
import type { StoredFile } from '../../../platform/documents/documents';
import { Row } from '../../../ui/kit/layout/row';
import { writeFieldMediaBase64 } from '../../data/media/field-media-files';
import { dropFile } from '../keep-media';
import { useWhileOpen } from '../while-open';

interface SigningSheetProps {
  signerName: string;
  onSigned: (file: StoredFile) => void;
  onEmpty: () => void;
  onClose: () => void;
}

/** Takes a signature on the glass. Its owner shows it for as long as it is open. */
export function SigningSheet({ signerName, onSigned, onEmpty, onClose }: SigningSheetProps) {
  const pad = useRef<SignaturePadHandle>(null);
  const owner = useWhileOpen({ onSigned });
  const [isSaving, setSaving] = useState(false);
  const [hasFailed, setFailed] = useState(false);

  async function keep(image: string): Promise<void> {
    if (isSaving) return;
    setSaving(true);
    const file = await writeFieldMediaBase64(image, 'png');
    setSaving(false);
    if (file && !owner.current) return dropFile(file);
    try {
      if (file) owner.current!.onSigned(file);
      setFailed(file === null);
    } catch (error) {
      log.warn('firma: non salvata', error);
      setFailed(true);
    }
  }

  return (
    <PosModal visible accessibilityLabel="Firma" animationType="slide" onRequestClose={onClose}>
      <Screen>
        <Row center gap="md" style={styles.part}>
          <PosButton label="Annulla" color="neutral" variant="outlined" onPress={onClose} />
          <PosText weight="medium" numberOfLines={2} style={styles.name}>
            Chi firma: {signerName}
          </PosText>
        </Row>
        <View style={styles.sheet}>
          <SignaturePad
            ref={pad}
            description="Firma qui, sul foglio."
            onRead={(image) => void keep(image)}
            onEmpty={onEmpty}
          />
        </View>
        {hasFailed && (
          <PosText tone="danger" style={styles.problem}>
            La firma non è stata salvata sul telefono: libera spazio e riprova.
          </PosText>
        )}
        <Row style={styles.part}>
          <PosButton
            label="Pulisci"
            color="neutral"
            variant="outlined"
            onPress={() => pad.current?.clear()}
            style={styles.button}
          />
          <PosButton label="Fatto" onPress={() => pad.current?.read()} style={styles.button} />
        </Row>
      </Screen>
    </PosModal>
  );
}

const styles = StyleSheet.create({
  part: { padding: spacing.md },
  name: { flex: 1 },
  sheet: {
    flex: 1,
    marginHorizontal: spacing.md,
    overflow: 'hidden',
    borderWidth: stroke.thin,
    borderColor: colors.border,
    borderRadius: radius.lg,
  },
  problem: { paddingHorizontal: spacing.md, paddingTop: spacing.md },
  button: { flex: 1, minHeight: DETAIL_ACTION_DP },
});
