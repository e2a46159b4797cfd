import { StyleSheet, View } from 'react-native';
import { joined } from '../../domain/joined';
import type { NeedsCheckPrefill } from '../../links/hub/service/needs-check-prefill';
import { answerBlocker, fiscalCodeText, fiscalDateDisplay } from '../../print/receipts/paper-check/typed-numbers';
import { PosButton } from '../../ui/kit/controls/pos-button';
import { PosDigitPad } from '../../ui/kit/controls/pos-digit-pad';
import { PosTextInput } from '../../ui/kit/controls/pos-text-input';
import { Tile } from '../../ui/kit/controls/tile';
import { Row } from '../../ui/kit/layout/row';
import { Stack } from '../../ui/kit/layout/stack';
import { useIsPhone } from '../../ui/kit/screen-class';
import { PosText } from '../../ui/kit/text/pos-text';
import { colors, shape, spacing, stroke } from '../../ui/kit/theme';
import { afterKey, prefilledLength, withPrinter, type NumberForm } from './number-form';

interface NumberEntryProps {
  /** Whose number it is: the next one on the paper may be of the same amount. */
  document: string;
  printers: NeedsCheckPrefill['printers'];
  form: NumberForm;
  onEdit: (edit: (form: NumberForm) => NumberForm) => void;
  onRecord: () => void;
}

/** Where somebody types the numbers of a document that is on paper. */
export function NumberEntry({ document, printers, form, onEdit, onRecord }: NumberEntryProps) {
  const { field, serial, printerId } = form;
  const knownSerial = printers.find(({ id }) => id === printerId)?.printerSerial;
  const isDate = field === 'date';
  const isPhone = useIsPhone();
  return (
    <View style={isPhone ? styles.entry : styles.beside}>
      <Stack style={!isPhone && styles.fill}>
        <PosText variant="caption" tone="muted">
          {document}
        </PosText>
        <View style={[styles.display, !isDate && styles.active]}>
          <Code form={form} />
        </View>
        <View style={isPhone ? styles.caption : styles.captionAbove}>
          <PosText variant="caption" tone="muted" style={isPhone && styles.fill}>
            {isDate
              ? `Data: ${fiscalDateDisplay(form.dateDigits) || 'gg/mm/aaaa'}`
              : `${fiscalDateDisplay(form.dateDigits) || 'data?'}${knownSerial ? ` · RT matricola ${knownSerial}` : ''}`}
          </PosText>
          <PosButton
            label={isDate ? 'torna al numero' : 'cambia data'}
            variant="text"
            onPress={() => onEdit((now) => ({ ...now, field: isDate ? 'code' : 'date' }))}
          />
        </View>
        {printers.length > 1 && (
          <Row wrap>
            {printers.map((printer) => (
              <Tile
                key={printer.id}
                selected={printer.id === printerId}
                tone={printer.id === printerId ? 'primary' : 'neutral'}
                onPress={() => onEdit((now) => withPrinter(now, printer))}
              >
                <PosText>{joined(' · ', printer.name, printer.printerSerial)}</PosText>
              </Tile>
            ))}
          </Row>
        )}
        {!knownSerial && (
          <PosTextInput
            value={serial}
            onChangeText={(text) => onEdit((now) => ({ ...now, serial: text }))}
            placeholder="Matricola della RT (sul retro)"
            accessibilityLabel="Matricola della RT"
            autoCapitalize="characters"
            autoCorrect={false}
          />
        )}
      </Stack>
      <PosDigitPad
        compact={!isPhone}
        style={!isPhone && styles.fill}
        onKey={(key) => onEdit((now) => afterKey(now, key))}
        corner={
          <PosButton
            label="Registra"
            icon="check"
            stacked
            disabledReason={answerBlocker(form)}
            onPress={onRecord}
            style={styles.record}
          />
        }
      />
    </View>
  );
}

function Code({ form }: { form: NumberForm }) {
  if (form.codeDigits === '') {
    return (
      <PosText variant="display" tone="muted">
        ZZZZ-NNNN
      </PosText>
    );
  }
  const code = fiscalCodeText(form.codeDigits);
  const given = prefilledLength(form);
  return (
    <PosText variant="display" weight="medium">
      <PosText variant="display" weight="medium" tone="muted">
        {code.slice(0, given)}
      </PosText>
      {code.slice(given)}
    </PosText>
  );
}

const styles = StyleSheet.create({
  entry: { gap: spacing.sm },
  // Or the last keys would be out of sight in a low window.
  beside: { flexDirection: 'row', gap: spacing.md },
  display: {
    alignItems: 'center',
    padding: spacing.sm,
    borderWidth: stroke.thick,
    borderColor: colors.border,
    borderRadius: shape.tile,
  },
  active: { borderColor: colors.primary },
  caption: { flexDirection: 'row', alignItems: 'center', gap: spacing.sm },
  captionAbove: { alignItems: 'flex-start' },
  fill: { flex: 1 },
  record: { flexGrow: 1 },
});
