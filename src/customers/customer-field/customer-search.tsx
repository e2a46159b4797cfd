import { useEffect, useRef, useState } from 'react';
import { StyleSheet, View, type TextInputInstance } from 'react-native';
import { hasPermission } from '../../store/permissions/active-permissions';
import { PosButton } from '../../ui/kit/controls/pos-button';
import { PosIconButton } from '../../ui/kit/controls/pos-icon-button';
import { PosTextInput } from '../../ui/kit/controls/pos-text-input';
import { Row } from '../../ui/kit/layout/row';
import { Stack } from '../../ui/kit/layout/stack';
import { MIN_TARGET_DP } from '../../ui/kit/sizes';
import { PosText } from '../../ui/kit/text/pos-text';
import { useTill } from '../../ui/navigation/till';
import { useStored } from '../../ui/use-stored';
import type { CustomerRecord } from '../../store/customers/records';
import { useCustomerCatalogRefresh } from '../search/use-customer-catalog-refresh';
import { isSearchText, useCustomerSearch } from '../search/use-customer-search';
import type { CustomerFieldProps } from './customer-field-props';
import { FoundCustomerList } from './found-customer-list';
import { ScanButton, type FieldNotice, type ScanButtonProps } from './scan-button';

export interface CustomerSearchProps extends CustomerFieldProps {
  autoFocus: boolean;
  /** What has become of the last choice, until somebody types on. */
  notice: FieldNotice | null;
  onNotice(notice: FieldNotice | null): void;
  onNew(text: string): void;
  onEdit(customer: CustomerRecord): void;
  onScanned: ScanButtonProps['onScanned'];
}

/** Finds a customer among those that the till knows. */
export function CustomerSearch(field: CustomerSearchProps) {
  const { locationId } = useTill();
  const { forInvoice, searchContacts = false, notice, onNotice, onEdit, onPick, onSearchTextChange } = field;
  const input = useRef<TextInputInstance>(null);
  const [text, setText] = useState('');
  const onFocused = useFocusReport(field);
  useEffect(() => {
    onSearchTextChange?.(text);
    return () => onSearchTextChange?.('');
  }, [text, onSearchTextChange]);
  useCustomerCatalogRefresh();
  const found = useCustomerSearch(text, searchContacts);
  const typed = text.trim();
  const canWrite = useStored((db) => hasPermission(db, locationId, 'customer.write'), [locationId]);
  const startNew = () => {
    input.current?.blur();
    field.onNew(typed);
  };
  const type = (next: string) => {
    setText(next);
    onNotice(null);
  };
  return (
    <Stack>
      <Row wrap>
        <View style={styles.field}>
          <PosTextInput
            ref={input}
            accessibilityLabel="Cliente"
            placeholder="Nome, partita IVA o città"
            autoFocus={field.autoFocus}
            autoCapitalize="none"
            autoCorrect={false}
            value={text}
            onChangeText={type}
            onFocus={() => onFocused(true)}
            onBlur={() => onFocused(false)}
            style={styles.input}
          />
          {text !== '' && (
            <PosIconButton
              icon="x"
              label="Svuota"
              onPress={() => {
                type('');
                input.current?.focus();
              }}
              style={styles.clear}
            />
          )}
        </View>
        {!field.hideQr && <ScanButton forInvoice={forInvoice} onNotice={onNotice} onScanned={field.onScanned} />}
        <PosButton
          label="Nuovo"
          leadingIcon="user-plus"
          variant="outlined"
          color="neutral"
          disabledReason={canWrite ? null : 'Con questo accesso i clienti non si creano dalla cassa.'}
          onPress={startNew}
        />
      </Row>
      {notice && (
        <PosText
          variant={notice.tone === 'success' ? 'body' : 'caption'}
          weight={notice.tone === 'success' ? 'bold' : 'regular'}
          tone={notice.tone}
          accessibilityLiveRegion="polite"
        >
          {notice.text}
        </PosText>
      )}
      {text === '' && !notice && (
        <PosText variant="caption" tone="muted">
          {hintOf(field)}
        </PosText>
      )}
      <FoundCustomerList found={found} forInvoice={forInvoice} onPick={onPick} onEdit={canWrite ? onEdit : undefined} />
      {isSearchText(text) && canWrite && (
        <PosButton label={`Nuovo cliente «${typed}»`} leadingIcon="user-plus" variant="text" onPress={startNew} />
      )}
    </Stack>
  );
}

function hintOf({ forInvoice, invoiceOnly }: CustomerFieldProps): string {
  if (!forInvoice) return 'Il cliente è facoltativo: puoi lasciarlo vuoto.';
  return `Per la fattura serve un cliente.${invoiceOnly ? '' : ' Con lo scontrino puoi lasciarlo vuoto.'}`;
}

/** Tells the host about the focus, and takes it back when the field goes away with it. */
function useFocusReport({ onSearchFocusChange }: CustomerFieldProps): (focused: boolean) => void {
  const [isFocused, setFocused] = useState(false);
  useEffect(() => {
    if (!isFocused || !onSearchFocusChange) return;
    onSearchFocusChange(true);
    return () => onSearchFocusChange(false);
  }, [isFocused, onSearchFocusChange]);
  return setFocused;
}

const styles = StyleSheet.create({
  field: { flexGrow: 1, flexBasis: 200, justifyContent: 'center' },
  input: { paddingRight: MIN_TARGET_DP },
  clear: { position: 'absolute', right: 0 },
});
