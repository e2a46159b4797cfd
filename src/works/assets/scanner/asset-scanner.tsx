import { useIsFocused } from '@react-navigation/native';
import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { longPressPulse } from '../../../platform/haptics';
import { log } from '../../../platform/log';
import { nfc } from '../../../platform/nfc';
import { DiskError } from '../../../store/db/disk-error';
import { PosButton } from '../../../ui/kit/controls/pos-button';
import { Row } from '../../../ui/kit/layout/row';
import { useIsLow } from '../../../ui/kit/screen-class';
import { Panel } from '../../../ui/kit/surfaces/panel';
import { PosText } from '../../../ui/kit/text/pos-text';
import { colors, spacing } from '../../../ui/kit/theme';
import { assetShortLinkHosts } from '../../data/assets/scanned-code';
import { createCodeReader, NOT_AN_ASSET_TEXT, type ReadMethod } from './code-reader';
import { ProgressCard } from './progress-card';
import { ScannerCamera } from './scanner-camera';
import { TypingDialog } from './typing-dialog';

interface AssetScannerProps {
  onScan: (code: string, method: ReadMethod) => void;
  onClose: () => void;
  /** Somebody begins to type a code, and no longer waits for what was read before. */
  onTyping?: () => void;
  /** Drops whatever is read. */
  paused?: boolean;
  title?: string;
  subtitle?: string;
  progress?: { done: number; expected: number };
  /** Under the progress. */
  footnote?: string;
  notice?: { text: string; actionLabel?: string; onAction?: () => void };
  hideFinish?: boolean;
}

/** Reads the codes of assets off labels and tags, or takes them as they are typed. */
export function AssetScanner({
  onScan,
  onClose,
  onTyping,
  paused = false,
  title = 'Inquadra il codice del bene',
  subtitle = 'Si legge da solo, senza premere niente',
  progress,
  footnote,
  notice,
  hideFinish = false,
}: AssetScannerProps) {
  // Under another page it would take the next machine's label for the one that somebody is looking at.
  const inFront = useIsFocused();
  const isLow = useIsLow();
  const [isTyping, setTyping] = useState(false);
  const [isRejected, setRejected] = useState(false);
  const newReader = () => createCodeReader(assetShortLinkHosts());
  const [readCode, setReadCode] = useState(newReader);

  function deliver(text: string, method: ReadMethod): void {
    const isPaused = paused || !inFront || (isTyping && method !== 'manual');
    const read = readCode(text, method, isPaused);
    if (read === null) return;
    setRejected(read === 'notAnAsset');
    if (read === 'notAnAsset') return;
    try {
      onScan(read.code, method);
      longPressPulse();
    } catch (error) {
      if (!(error instanceof DiskError)) throw error;
      log.error('beni: lettura non registrata, si rilegge', error);
      // The label is still in front of the camera: the next read counts again.
      setReadCode(newReader);
    }
  }
  useTagUrls(inFront, (url) => deliver(url, 'nfc'));

  function startTyping(): void {
    onTyping?.();
    setTyping(true);
  }

  return (
    <View style={[styles.scanner, isLow && styles.beside]}>
      <View style={styles.camera}>
        {inFront && <ScannerCamera onRead={(text) => deliver(text, 'qr')} />}
        {notice && <Notice {...notice} />}
      </View>
      <ScrollView style={isLow ? styles.side : styles.below} contentContainerStyle={styles.foot}>
        <View>
          <PosText tone="onAccent" weight="bold" style={styles.centred}>
            {title}
          </PosText>
          <PosText variant="caption" tone="onInkSoft" accessibilityLiveRegion="polite" style={styles.centred}>
            {isRejected ? NOT_AN_ASSET_TEXT : subtitle}
          </PosText>
        </View>
        {progress && (
          <ProgressCard
            {...progress}
            footnote={footnote}
            onFinish={progress.done > 0 && !hideFinish ? onClose : undefined}
          />
        )}
        <Row wrap>
          <PosButton label="Chiudi" variant="onDark" onPress={onClose} style={styles.button} />
          <PosButton label="Scrivi" variant="onDark" onPress={startTyping} style={styles.button} />
        </Row>
      </ScrollView>
      <TypingDialog
        visible={isTyping}
        onCancel={() => setTyping(false)}
        onUse={(code) => {
          setTyping(false);
          deliver(code, 'manual');
        }}
      />
    </View>
  );
}

/** The addresses on the tags that are held to the device. */
function useTagUrls(enabled: boolean, onUrl: (url: string) => void): void {
  const latest = useRef(onUrl);
  useLayoutEffect(() => {
    latest.current = onUrl;
  });
  useEffect(() => {
    if (!enabled) return;
    let stop: (() => void) | null = null;
    let isOver = false;
    nfc
      .isSupported()
      .then((has) => {
        if (has && !isOver) stop = nfc.watch(({ url }) => url && latest.current(url));
      })
      .catch((error) => log.warn('beni: tag NFC non letti', error));
    return () => {
      isOver = true;
      stop?.();
    };
  }, [enabled]);
}

const Notice = ({ text, actionLabel, onAction }: NonNullable<AssetScannerProps['notice']>) => (
  <Panel style={styles.notice}>
    <PosText accessibilityLiveRegion="polite" style={styles.noticeText}>
      {text}
    </PosText>
    {actionLabel && onAction && <PosButton label={actionLabel} variant="outlined" color="neutral" onPress={onAction} />}
  </Panel>
);

/** On a phone that lies on its side the words stand beside the picture. */
const SIDE_DP = 240;

const styles = StyleSheet.create({
  scanner: { flex: 1, backgroundColor: colors.ink },
  beside: { flexDirection: 'row' },
  camera: { flex: 1, overflow: 'hidden' },
  below: { flexGrow: 0, flexShrink: 0 },
  side: { flexGrow: 0, width: SIDE_DP },
  foot: { flexGrow: 1, justifyContent: 'flex-end', gap: spacing.md, padding: spacing.md },
  centred: { textAlign: 'center' },
  button: { flexGrow: 1 },
  notice: {
    position: 'absolute',
    top: spacing.md,
    left: spacing.md,
    right: spacing.md,
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.sm,
  },
  noticeText: { flex: 1 },
});
