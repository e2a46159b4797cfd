import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import type { MyChangedCustomer } from '../../../../api/operations/works/work-customers';
import { FATTURA_PA_MAX_LENGTH } from '../../../../domain/fiscal-identity/fattura-pa-text';
import { Tile } from '../../../../ui/kit/controls/tile';
import { FormPart } from '../../../../ui/kit/forms/form-scroll';
import { PosText } from '../../../../ui/kit/text/pos-text';
import { colors, stroke } from '../../../../ui/kit/theme';
import { useTill } from '../../../../ui/navigation/till';
import { useWorkMutations } from '../../../data/online/use-mutations';
import { AddressFields } from './address-fields';
import { CreationDialog } from './creation-dialog';
import { liteCustomerInput, NEW_CUSTOMER, type LiteCustomerDraft } from './lite-customer';
import { FieldRow, TypedField } from './typed-field';

interface NewCustomerDialogProps {
  office: boolean;
  onCreated: (customer: MyChangedCustomer) => void;
  onClose: () => void;
}

const KINDS = [
  { kind: 'company', label: 'Azienda' },
  { kind: 'person', label: 'Privato' },
] as const;

/** Somebody whom nobody has written down yet; what an invoice needs comes later. */
export function NewCustomerDialog({ office, onCreated, onClose }: NewCustomerDialogProps) {
  const { createLiteCustomer } = useWorkMutations(useTill().locationId, office);
  const [draft, setDraft] = useState(NEW_CUSTOMER);
  const edit = (changes: Partial<LiteCustomerDraft>) => setDraft((before) => ({ ...before, ...changes }));
  const typed = (name: 'companyName' | 'firstName' | 'lastName' | 'phone' | 'email') => ({
    value: draft[name],
    onChangeText: (text: string) => edit({ [name]: text }),
  });
  return (
    <CreationDialog
      title="Nuovo cliente"
      foundIn="tra i clienti"
      checked={liteCustomerInput(draft)}
      send={createLiteCustomer}
      onCreated={onCreated}
      onClose={onClose}
    >
      <FieldRow>
        {KINDS.map(({ kind, label }) => (
          <Tile key={kind} selected={draft.kind === kind} onPress={() => edit({ kind })}>
            <PosText weight="medium">{label}</PosText>
          </Tile>
        ))}
      </FieldRow>
      <FormPart name="name">
        {draft.kind === 'company' ? (
          <TypedField
            required
            label="Ragione sociale"
            placeholder="Es. Bar Centrale S.n.c."
            maxLength={FATTURA_PA_MAX_LENGTH.denominazione}
            {...typed('companyName')}
          />
        ) : (
          <FieldRow>
            <TypedField required label="Nome" maxLength={FATTURA_PA_MAX_LENGTH.nome} {...typed('firstName')} />
            <TypedField required label="Cognome" maxLength={FATTURA_PA_MAX_LENGTH.cognome} {...typed('lastName')} />
          </FieldRow>
        )}
      </FormPart>
      <FormPart name="contact">
        <FieldRow>
          <TypedField label="Telefono" keyboardType="phone-pad" {...typed('phone')} />
          <TypedField
            label="Email"
            placeholder="serve col telefono"
            keyboardType="email-address"
            autoCapitalize="none"
            {...typed('email')}
          />
        </FieldRow>
      </FormPart>
      <View style={styles.divider} />
      <FormPart name="address">
        <View>
          <PosText accessibilityRole="header" weight="medium">
            Indirizzo dell'intervento
          </PosText>
          <PosText variant="caption" tone="muted">
            Facoltativo: compila insieme via, CAP e città, oppure lascia vuoto.
          </PosText>
        </View>
        <AddressFields address={draft.address} onChange={(address) => edit({ address })} />
      </FormPart>
      <PosText variant="caption" tone="muted">
        I dati fiscali (P. IVA, codice fiscale) li completa l'ufficio.
      </PosText>
    </CreationDialog>
  );
}

const styles = StyleSheet.create({ divider: { height: stroke.thin, backgroundColor: colors.hairline } });
