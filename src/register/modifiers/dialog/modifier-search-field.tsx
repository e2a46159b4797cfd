import { StyleSheet, View } from 'react-native';
import { PosIconButton } from '../../../ui/kit/controls/pos-icon-button';
import { SearchField } from '../../../ui/pages/search-field';

interface ModifierSearchFieldProps {
  query: string;
  onChange(query: string): void;
}

export function ModifierSearchField({ query, onChange }: ModifierSearchFieldProps) {
  return (
    <View>
      <SearchField placeholder="Cerca un modificatore" value={query} onChangeText={onChange} />
      {query !== '' && (
        <PosIconButton icon="x" label="Svuota la ricerca" onPress={() => onChange('')} style={styles.clear} />
      )}
    </View>
  );
}

const styles = StyleSheet.create({ clear: { position: 'absolute', right: 0 } });
