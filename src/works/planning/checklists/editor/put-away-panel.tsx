import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import type { ChecklistTemplate } from '../../../../api/operations/works/checklists';
import { PosButton } from '../../../../ui/kit/controls/pos-button';
import { PosDialog } from '../../../../ui/kit/surfaces/pos-dialog';
import { Panel } from '../../../../ui/kit/surfaces/panel';
import type { ChecklistTemplateMutations } from '../../../data/online/template-mutations';
import { ErrorBanner } from '../../form/error-banner';
import type { Writer } from '../../form/use-writer';

interface PutAwayPanelProps {
  template: ChecklistTemplate;
  templates: ChecklistTemplateMutations;
  writer: Writer;
  /** Whether the question is open, which then tells what went wrong. */
  onAsking: (asking: boolean) => void;
  onDone: () => void;
}

/** A template in use is archived; only one that is archived can be deleted for good. */
export function PutAwayPanel({ template, templates, writer, onAsking, onDone }: PutAwayPanelProps) {
  const [asking, setAsking] = useState(false);
  const archived = template.archivedAt !== null;
  const look = archived ? DELETE : ARCHIVE;
  function ask(open: boolean): void {
    setAsking(open);
    onAsking(open);
  }

  async function putAway(): Promise<void> {
    const { ok } = await writer.run(async () => {
      await (archived ? templates.remove(template.id) : templates.archive(template.id));
    });
    // What archiving went wrong with stands at the foot of the page.
    if (ok || !archived) ask(false);
    if (ok) onDone();
  }

  function close(): void {
    ask(false);
    if (archived) writer.clear();
  }

  return (
    <Panel>
      <View style={styles.start}>
        <PosButton label={look.label} variant="outlined" color={look.color} onPress={() => ask(true)} />
      </View>
      <PosDialog
        visible={asking}
        title={look.title}
        text={look.text(template.name)}
        onDismiss={close}
        cancel={<PosButton label="Annulla" variant="outlined" color="neutral" onPress={close} />}
        actions={
          <PosButton
            label={look.label}
            color={archived ? 'error' : 'primary'}
            disabledReason={writer.busy ? 'Un attimo…' : null}
            onPress={() => void putAway()}
          />
        }
      >
        {archived && <ErrorBanner error={writer.error} />}
      </PosDialog>
    </Panel>
  );
}

const ARCHIVE = {
  label: 'Archivia',
  color: 'neutral',
  title: 'Archiviare questo modello?',
  text: () => 'Le mansioni che lo usano già lo tengono, con le loro risposte. Nessuna nuova mansione potrà sceglierlo.',
} as const;

const DELETE = {
  label: 'Elimina',
  color: 'error',
  title: 'Eliminare il modello?',
  text: (name: string) => `«${name}» verrà eliminato per sempre, con i suoi campi. Non si può annullare.`,
} as const;

const styles = StyleSheet.create({ start: { flexDirection: 'row' } });
