import { StyleSheet, View } from 'react-native';
import { PosText } from '../../../ui/kit/text/pos-text';
import { spacing } from '../../../ui/kit/theme';
import { ErrorState, LoadingState } from '../../../ui/remote/read-states';
import { useTill } from '../../../ui/navigation/till';
import { useChecklistTemplate } from '../../data/online/use-works';
import { EditorForm } from './editor/editor-form';

interface ChecklistEditorScreenProps {
  /** Null makes a new template. */
  templateId: string | null;
}

export function ChecklistEditorScreen({ templateId }: ChecklistEditorScreenProps) {
  const { state, refetch } = useChecklistTemplate(useTill().locationId, templateId);
  if (templateId === null) return <EditorForm template={null} />;
  if (state.status === 'loading') return <LoadingState />;
  if (state.status === 'error') return <ErrorState error={state.error} onRetry={() => void refetch()} />;
  const template = state.data;
  if (template === null) {
    return (
      <View style={styles.gone}>
        <PosText tone="muted" style={styles.text}>
          Questo modello non c’è più in questa sede. Torna all’elenco.
        </PosText>
      </View>
    );
  }
  return <EditorForm key={`${template.id} ${template.updatedAt}`} template={template} />;
}

const styles = StyleSheet.create({
  gone: { flex: 1, alignItems: 'center', justifyContent: 'center', padding: spacing.lg },
  text: { textAlign: 'center' },
});
