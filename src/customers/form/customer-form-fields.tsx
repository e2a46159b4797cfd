import { useState } from 'react';
import { StyleSheet } from 'react-native';
import { vatNumberKeyboard } from '../../store/customers/customer-form';
import { PosButton } from '../../ui/kit/controls/pos-button';
import { Tile } from '../../ui/kit/controls/tile';
import { Row } from '../../ui/kit/layout/row';
import { PosText } from '../../ui/kit/text/pos-text';
import { spacing } from '../../ui/kit/theme';
import { companyLookupBlockedReason } from '../company-data/company-lookup';
import type { CustomerFormOpening } from './customer-form-opening';
import type { CustomerFormState } from './customer-form-state';
import type { CustomerFormView } from './customer-form-view';
import { ADDRESS_AND_ROUTE, FISCAL_CODE_FIELD, nameRow, NOTE_FIELD, VAT_FIELD, type FieldShape } from './field-rows';
import { FormField } from './form-field';

interface CustomerFormFieldsProps {
  opening: CustomerFormOpening;
  state: CustomerFormState;
  view: CustomerFormView;
  onScan(): void;
}

const KINDS = [
  { kind: 'company', label: 'Azienda' },
  { kind: 'person', label: 'Privato' },
] as const;

export function CustomerFormFields({ opening, state, view, onScan }: CustomerFormFieldsProps) {
  const { draft, isLookingUp } = state;
  const { vatNumber } = draft.fields;
  const [showsNote, showNote] = useState(false);
  const field = ({ name, capitals, hint, ...shape }: FieldShape) => (
    <FormField
      key={name}
      {...shape}
      value={draft.fields[name] ?? ''}
      isWrong={view.wrongFields.has(name)}
      placeholder={hint}
      autoCapitalize={capitals ?? 'sentences'}
      autoCorrect={false}
      keyboardType={name === 'vatNumber' ? vatNumberKeyboard(vatNumber) : 'default'}
      onChangeText={(text) => opening.type(name, text)}
    />
  );
  const lookupLabel = isLookingUp ? 'Recupero in corso…' : 'Recupera dati da P. IVA';
  return (
    <>
      <Row wrap>
        {KINDS.map(({ kind, label }) => (
          <Tile key={kind} selected={draft.kind === kind} onPress={() => opening.chooseKind(kind)} style={styles.kind}>
            <PosText weight="medium">{label}</PosText>
          </Tile>
        ))}
      </Row>
      <Row wrap style={styles.besideButtons}>
        {field(VAT_FIELD)}
        <PosButton
          icon="cloud-download"
          label={lookupLabel}
          variant="outlined"
          color="neutral"
          disabledReason={companyLookupBlockedReason({ vatNumber, loading: isLookingUp })}
          onPress={opening.lookUpCompany}
        />
        <PosButton icon="scan-qr-code" label="Scansiona QR" variant="outlined" color="neutral" onPress={onScan} />
        {field(FISCAL_CODE_FIELD)}
      </Row>
      <Row wrap>{nameRow(draft).map(field)}</Row>
      {draft.kind === 'person' && (
        <Link
          label={draft.byDenomination ? 'usa nome e cognome' : 'usa una denominazione'}
          onPress={opening.toggleDenomination}
        />
      )}
      {ADDRESS_AND_ROUTE.map((row) => (
        <Row wrap key={row[0]!.name}>
          {row.map(field)}
        </Row>
      ))}
      <Row wrap>
        <FormField
          label="Email per la fattura"
          parts={6}
          minWidth={200}
          value={draft.invoiceEmail}
          isWrong={view.emailIsWrong}
          placeholder="facoltativa"
          keyboardType="email-address"
          autoCapitalize="none"
          autoCorrect={false}
          onChangeText={opening.typeInvoiceEmail}
        />
      </Row>
      {showsNote ? (
        <Row wrap>{field(NOTE_FIELD)}</Row>
      ) : (
        <Link label="Altri campi (nota)" onPress={() => showNote(true)} />
      )}
    </>
  );
}

const Link = ({ label, onPress }: { label: string; onPress: () => void }) => (
  <PosButton label={label} variant="text" onPress={onPress} style={styles.link} />
);

const styles = StyleSheet.create({
  besideButtons: { alignItems: 'flex-end' },
  kind: { flex: 1 },
  link: { alignSelf: 'flex-start', marginLeft: -spacing.md },
});
