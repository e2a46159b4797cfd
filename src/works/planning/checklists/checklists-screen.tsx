import { useCallback, useState } from 'react';
import type { ChecklistTemplate } from '../../../api/operations/works/checklists';
import { fieldCountText } from '../../../domain/works/checklists/field-kinds';
import { workErrorText } from '../../../sync/refusals/work-error-text';
import { usePosNavigation } from '../../../ui/navigation/use-pos-navigation';
import { ListRow, type Badge } from '../../../ui/pages/list/list-row';
import { ListScreen } from '../../../ui/pages/list/list-screen';
import { useTill } from '../../../ui/navigation/till';
import { useChecklistTemplates } from '../../data/online/use-works';
import { useOnReturn } from '../form/page/use-on-return';

const TABS = [
  { id: 'active', label: 'In uso' },
  { id: 'all', label: 'Anche archiviati' },
] as const;

const ARCHIVED: readonly Badge[] = [{ label: 'Archiviato', tone: 'neutral' }];

export function ChecklistsScreen() {
  const { locationId } = useTill();
  const navigation = usePosNavigation();
  const [withArchived, setWithArchived] = useState(false);
  const { state, refetch } = useChecklistTemplates(locationId, withArchived);
  useOnReturn(() => void refetch());
  const open = useCallback(
    (templateId: string | null) => navigation.navigate('WorkChecklist', { templateId }),
    [navigation],
  );
  return (
    <ListScreen<ChecklistTemplate>
      tabs={TABS}
      tab={withArchived ? 'all' : 'active'}
      onTab={(id) => setWithArchived(id === 'all')}
      action={{ label: 'Nuovo modello', onPress: () => open(null) }}
      data={state.status === 'ready' ? state.data : []}
      keyExtractor={({ id }) => id}
      renderRow={(template) => <TemplateRow template={template} onOpen={open} />}
      state={state.status}
      error={
        state.status === 'error'
          ? { title: 'Non riesco a caricare le checklist', text: workErrorText(state.error) }
          : undefined
      }
      onRetry={() => void refetch()}
      onRefresh={() => void refetch()}
      refreshing={state.status === 'ready' && state.refreshing}
      empty={{
        icon: 'list-checks',
        title: withArchived ? 'Nessun modello' : 'Ancora nessun modello',
        text: 'Un modello è l’elenco di domande da cui si compila una mansione.',
      }}
    />
  );
}

function TemplateRow({ template, onOpen }: { template: ChecklistTemplate; onOpen: (id: string) => void }) {
  const { id, name, fields, archivedAt } = template;
  return (
    <ListRow
      lead={String(fields.length)}
      title={name}
      sub={fieldCountText(fields.length)}
      badges={archivedAt === null ? undefined : ARCHIVED}
      onPress={() => onOpen(id)}
    />
  );
}
