import { useState } from 'react';
import { StyleSheet } from 'react-native';
import { InvoicingQrScanner } from '../../customers/scanner/invoicing-qr-scanner';
import { useHasCamera } from '../../ui/camera/use-has-camera';
import { normalizeLotteryCode } from '../../domain/payments/checkout/lottery-code';
import { PosIconButton } from '../../ui/kit/controls/pos-icon-button';
import { PosTextInput } from '../../ui/kit/controls/pos-text-input';
import { Field } from '../../ui/kit/forms/field';
import { Row } from '../../ui/kit/layout/row';
import { PosText } from '../../ui/kit/text/pos-text';
import { colors } from '../../ui/kit/theme';
import { Notice } from './notice';

export interface LotteryCodeFieldProps {
  code: string;
  onCode(code: string): void;
  /** Why the code can't be taken. */
  reason: string | null;
  notice: string | null;
}

/** As the lottery's app and its leaflets print them. */
const LOTTERY_FORMATS = ['code-128', 'code-39', 'qr-code'] as const;

/** The code under which the guest plays in the receipts' lottery. */
export function LotteryCodeField({ code, onCode, reason, notice }: LotteryCodeFieldProps) {
  return (
    <Field label="Codice lotteria (facoltativo)">
      <Row center>
        <PosTextInput
          accessibilityLabel="Codice lotteria"
          placeholder="Scrivi o leggi il codice del cliente"
          autoCapitalize="characters"
          autoCorrect={false}
          value={code}
          onChangeText={onCode}
          style={[styles.code, reason !== null && styles.wrong]}
        />
        {useHasCamera() && <LotteryCodeScanner onCode={onCode} />}
      </Row>
      {reason === null ? <Notice text={notice} /> : <PosText tone="danger">{reason}</PosText>}
    </Field>
  );
}

function LotteryCodeScanner({ onCode }: Pick<LotteryCodeFieldProps, 'onCode'>) {
  const [isScanning, setScanning] = useState(false);
  const close = () => setScanning(false);
  return (
    <>
      <PosIconButton icon="scan-barcode" label="Inquadra il codice lotteria" onPress={() => setScanning(true)} />
      <InvoicingQrScanner
        visible={isScanning}
        title="Scansiona il codice lotteria"
        hint="Inquadra il codice a barre della lotteria, dall’app o dal foglio del cliente."
        formats={LOTTERY_FORMATS}
        onDismiss={close}
        onData={close}
        onCode={(text) => {
          close();
          onCode(normalizeLotteryCode(text));
        }}
      />
    </>
  );
}

const styles = StyleSheet.create({
  code: { flex: 1 },
  wrong: { borderColor: colors.danger },
});
