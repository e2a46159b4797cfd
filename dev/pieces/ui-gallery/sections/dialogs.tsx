import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { PosButton } from '../../../../src/ui/kit/controls/pos-button';
import { PosIconButton } from '../../../../src/ui/kit/controls/pos-icon-button';
import { PosTextInput } from '../../../../src/ui/kit/controls/pos-text-input';
import { PosDialog, type PosDialogProps } from '../../../../src/ui/kit/surfaces/pos-dialog';
import { PosText } from '../../../../src/ui/kit/text/pos-text';
import { Group } from './group';

type Sample = Omit<PosDialogProps, 'visible'>;

const nothing = () => {};
const BODY = Array.from({ length: 30 }, (_, row) => <PosText key={row}>Riga {row + 1} del contenuto</PosText>);

function samples(close: () => void): Record<string, Sample> {
  const cancel = <PosButton label="Annulla" variant="outlined" color="neutral" onPress={close} />;
  const action = <PosButton label="Elimina" color="error" onPress={close} />;
  return {
    Conferma: {
      title: 'Eliminare il tavolo?',
      text: 'Le comande già in cucina restano in stampa.',
      icon: { name: 'trash-2', tone: 'danger' },
      actions: action,
      cancel,
    },
    'Azione lunga': {
      title: 'Precipitevolissimevolmente: riaprire il conto del tavolo 12?',
      icon: { name: 'triangle-alert', tone: 'warning' },
      actions: <PosButton label="Riapri come nuovo ordine" onPress={close} />,
      cancel,
    },
    'Tre azioni': {
      title: 'Come vuoi continuare?',
      actions: (
        <>
          <PosButton label="Ristampa" variant="soft" onPress={close} />
          <PosButton label="Segna come emesso" variant="outlined" onPress={close} />
          {action}
        </>
      ),
      cancel,
    },
    'Contenuto lungo': { title: 'Righe', text: 'Scorrono sotto il titolo.', children: BODY, actions: action, cancel },
    'Largo, con azioni in testa': {
      title: 'Cliente',
      size: 'wide',
      headerActions: <PosIconButton label="Modifica" icon="pen-line" onPress={nothing} />,
      children: BODY,
      cancel,
    },
    'Con ritorno': {
      title: 'Metodo di pagamento',
      onBack: close,
      children: <PosTextInput accessibilityLabel="Importo" placeholder="Importo" />,
    },
    Compatto: {
      title: 'Non si vede',
      compact: true,
      children: <PosTextInput accessibilityLabel="Cerca" placeholder="Cerca un cliente" />,
      actions: action,
    },
    'Solo informazione': {
      title: 'Collegamento in corso',
      icon: { name: 'info', tone: 'info' },
      text: 'Tocca Esc per chiudere.',
    },
  };
}

export function Dialogs() {
  const [open, setOpen] = useState<string | null>(new URLSearchParams(window.location.search).get('open'));
  const [inline, setInline] = useState(false);
  const close = () => setOpen(null);
  const all = samples(close);
  const shown = open ? all[open] : undefined;
  return (
    <>
      <Group title="Finestre">
        {Object.keys(all).map((name) => (
          <PosButton key={name} label={name} variant="outlined" color="neutral" onPress={() => setOpen(name)} />
        ))}
        <PosButton label="Dentro la pagina" variant="outlined" color="neutral" onPress={() => setInline(true)} />
      </Group>
      <View style={styles.stage}>
        <PosDialog
          inline
          visible={inline}
          title="Dentro la pagina"
          cancel={<PosButton label="Chiudi" variant="outlined" color="neutral" onPress={() => setInline(false)} />}
        />
      </View>
      <PosDialog title="" {...shown} visible={shown !== undefined} onDismiss={close} />
    </>
  );
}

const styles = StyleSheet.create({ stage: { height: 360 } });
