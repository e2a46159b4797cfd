import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { KeyboardScroll } from '../../../platform/keyboard';
import { PosButton } from '../../../ui/kit/controls/pos-button';
import { PosIconButton } from '../../../ui/kit/controls/pos-icon-button';
import { Row } from '../../../ui/kit/layout/row';
import { Stack } from '../../../ui/kit/layout/stack';
import { useIsPhone } from '../../../ui/kit/screen-class';
import { MIN_TARGET_DP } from '../../../ui/kit/sizes';
import { Cued } from '../../../ui/kit/surfaces/cued-scroll';
import { PosDialog } from '../../../ui/kit/surfaces/pos-dialog';
import { PosText } from '../../../ui/kit/text/pos-text';
import { colors, shape, spacing, stroke } from '../../../ui/kit/theme';

interface CardFrameProps {
  /** A window over a narrow register, instead of a card beside the menu. */
  dialog: boolean;
  /** Off while a question stands in front of the window. */
  visible: boolean;
  wide: boolean;
  place: string;
  title: string;
  status: string;
  saveLabel?: string;
  /** Why it can't be saved. */
  saveReason: string | undefined;
  /** What went wrong last. It is seen wherever the fields were scrolled to. */
  error: string | null;
  onSave(): void;
  onClose(): void;
  footer: ReactNode;
  children: ReactNode;
}

const CLEARANCE_DP = 42;
/** Narrower, a name would be broken within its words. */
const NAME_DP = 130;

export function CardFrame(frame: CardFrameProps) {
  const {
    dialog,
    visible,
    wide,
    place,
    title,
    status,
    saveLabel = 'Salva prodotto',
    saveReason,
    error,
    onSave,
    onClose,
    footer,
    children,
  } = frame;
  const isPhone = useIsPhone();
  const close = <PosIconButton icon="x" label="Annulla" onPress={onClose} />;
  const save = (
    <PosButton label={saveLabel} disabledReason={saveReason} reasonHidden onPress={onSave} style={styles.save} />
  );
  const buttons = (
    <Row center gap="xs">
      {close}
      {save}
    </Row>
  );
  // A blank keeps its line.
  const line = (
    <PosText variant="caption" tone="muted">
      {status || ' '}
    </PosText>
  );
  const failure = error !== null && <PosText tone="danger">{error}</PosText>;
  if (dialog) {
    return (
      <PosDialog
        visible={visible}
        title={title}
        size={wide ? 'wide' : 'default'}
        // Beside a long name a phone has no room for both.
        headerActions={isPhone ? close : buttons}
        actions={
          isPhone ? (
            <>
              {failure}
              {save}
            </>
          ) : (
            failure
          )
        }
        onDismiss={onClose}
      >
        <Stack gap="md">
          {line}
          {children}
          {footer}
        </Stack>
      </PosDialog>
    );
  }
  return (
    <View style={styles.card}>
      <Row center wrap style={styles.head}>
        <View style={styles.texts}>
          <PosText variant="caption" tone="muted" numberOfLines={1}>
            {place}
          </PosText>
          <PosText variant="title" weight="bold" numberOfLines={2}>
            {title}
          </PosText>
        </View>
        {buttons}
      </Row>
      {line}
      <Cued style={styles.body}>
        {(heard) => (
          <KeyboardScroll follow clearance={CLEARANCE_DP} keyboardShouldPersistTaps="handled" {...heard}>
            <Stack gap="md">{children}</Stack>
          </KeyboardScroll>
        )}
      </Cued>
      {failure}
      {footer}
    </View>
  );
}

export const EmptyCard = ({ text }: { text: string }) => (
  <View style={[styles.card, styles.empty]}>
    <PosText tone="muted">{text}</PosText>
  </View>
);

const styles = StyleSheet.create({
  card: {
    flex: 1,
    gap: spacing.sm,
    padding: spacing.md,
    borderWidth: stroke.thin,
    borderColor: colors.border,
    borderRadius: shape.card,
    backgroundColor: colors.surface,
  },
  empty: { alignItems: 'center', justifyContent: 'center' },
  // On a tablet that was turned the name takes a line of its own.
  head: { justifyContent: 'flex-end' },
  texts: { flexGrow: 1, flexShrink: 1, flexBasis: NAME_DP },
  save: { minWidth: 2 * MIN_TARGET_DP },
  body: { flex: 1 },
});
