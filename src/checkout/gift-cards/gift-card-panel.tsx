import { useEffect, useState } from 'react';
import { Keyboard, StyleSheet, View } from 'react-native';
import { InvoicingQrScanner } from '../../customers/scanner/invoicing-qr-scanner';
import { formatCents } from '../../domain/money/cents';
import { compactCode, lastValidDay } from '../../printers/copies/voucher-code';
import { PosButton } from '../../ui/kit/controls/pos-button';
import { PosTextInput } from '../../ui/kit/controls/pos-text-input';
import { Row } from '../../ui/kit/layout/row';
import { Stack } from '../../ui/kit/layout/stack';
import { PosText } from '../../ui/kit/text/pos-text';
import { colors, shape, spacing } from '../../ui/kit/theme';
import type { GiftCardLookup } from './gift-card-lookup';

export interface GiftCardPanelProps {
  code: string;
  onCode(code: string): void;
  lookup: GiftCardLookup;
  /** What the card would pay; null while it can't. */
  payCents: number | null;
  remainingCents: number;
}

/** The gift card that is about to pay. */
export function GiftCardPanel({ code, onCode, ...card }: GiftCardPanelProps) {
  const [isScanning, setScanning] = useState(false);
  const close = () => setScanning(false);
  const isFound = card.lookup.status === 'found';
  useEffect(() => {
    // What is on the card stands where the soft keyboard does.
    if (isFound) Keyboard.dismiss();
  }, [isFound]);
  return (
    <Stack>
      <PosText variant="caption">Codice della gift card</PosText>
      <Row wrap>
        <PosTextInput
          accessibilityLabel="Codice della gift card"
          autoCapitalize="characters"
          autoCorrect={false}
          value={code}
          onChangeText={onCode}
          style={styles.code}
        />
        <PosButton label="Inquadra il QR" variant="outlined" color="neutral" onPress={() => setScanning(true)} />
      </Row>
      <Found {...card} />
      <InvoicingQrScanner
        visible={isScanning}
        hint="Inquadra il QR della gift card, sulla ricevuta o nell’email."
        onDismiss={close}
        onData={close}
        onCode={(text) => {
          close();
          onCode(compactCode(text));
        }}
      />
    </Stack>
  );
}

function Found({ lookup, payCents, remainingCents }: Omit<GiftCardPanelProps, 'code' | 'onCode'>) {
  if (lookup.status === 'idle') return null;
  if (lookup.status === 'loading') {
    return (
      <PosText variant="caption" tone="muted">
        Sto leggendo la gift card…
      </PosText>
    );
  }
  if (lookup.status === 'failed') return <PosText tone="danger">{lookup.reason}</PosText>;
  const { balanceCents, expiresAt, unusable } = lookup;
  const paidCents = payCents ?? 0;
  return (
    <>
      <Row>
        <Figure label="Saldo" cents={balanceCents} note={`scade il ${lastValidDay(expiresAt)}`} />
        <Figure label="Con la gift card" cents={paidCents} />
        <Figure label="Resta da incassare" cents={Math.max(0, remainingCents - paidCents)} />
      </Row>
      {unusable !== null && <PosText tone="danger">{unusable}</PosText>}
    </>
  );
}

const Figure = ({ label, cents, note }: { label: string; cents: number; note?: string }) => (
  <View style={styles.figure}>
    <PosText variant="caption" tone="muted">
      {label}
    </PosText>
    <PosText weight="bold">{formatCents(cents)}</PosText>
    {note && (
      <PosText variant="caption" tone="muted">
        {note}
      </PosText>
    )}
  </View>
);

const styles = StyleSheet.create({
  code: { flexGrow: 1, minWidth: 180 },
  figure: { flex: 1, padding: spacing.sm, borderRadius: shape.tile, backgroundColor: colors.surfaceSoft },
});
