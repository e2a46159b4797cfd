import type { ReactNode } from 'react';
import { StyleSheet } from 'react-native';
import { PosButton } from '../../../ui/kit/controls/pos-button';
import { Row } from '../../../ui/kit/layout/row';
import { UPDATE_DIALOG_WIDTH_DP } from '../../../ui/kit/sizes';
import { Panel } from '../../../ui/kit/surfaces/panel';
import { PosDialog } from '../../../ui/kit/surfaces/pos-dialog';
import { PosVeil } from '../../../ui/kit/surfaces/pos-veil';
import { PosIcon } from '../../../ui/kit/text/pos-icon';
import { PosText } from '../../../ui/kit/text/pos-text';
import { colors, spacing } from '../../../ui/kit/theme';
import { DownloadProgress } from './download-progress';
import { StatusBox } from './status-box';
import { useShownUpdate, useUpdates } from './update-provider';

const WHY = {
  native: {
    till: 'Questa versione della cassa non è più utilizzabile. Va installata la nuova versione dallo store: i conti aperti restano al sicuro.',
    employee:
      "Questa versione dell'app non è più utilizzabile. Va installata la nuova versione dallo store: le modifiche fatte restano al sicuro.",
  },
  ota: {
    till: 'Abbiamo corretto un problema importante. La cassa si aggiorna da sola: i conti aperti restano al sicuro.',
    employee:
      "Abbiamo corretto un problema importante. L'app si aggiorna da sola: le modifiche fatte restano al sicuro.",
  },
};

export function UpdateDialog() {
  const updates = useUpdates();
  const { dialog, audience, outcomeText } = useShownUpdate();
  if (!dialog) return null;
  const { mandatory, source, status } = dialog;
  const title = mandatory ? 'Aggiornamento obbligatorio' : 'Aggiornamento pronto';
  const progress =
    status.kind === 'downloading' && status.progress !== null ? (
      <DownloadProgress progress={status.progress} />
    ) : (
      <StatusBox status={status} audience={audience} />
    );
  if (status.kind === 'restarting') return <RestartVeil title={title}>{progress}</RestartVeil>;

  const canInstall = status.kind === 'sent' || status.kind === 'released';
  const canRetry = status.kind === 'offline' || status.kind === 'failed' || status.kind === 'reload-failed';
  const giveUp = !mandatory && status.kind === 'reload-failed' ? updates.giveUp : undefined;
  return (
    <PosDialog
      visible
      icon={{ name: 'download', tone: 'primary' }}
      title={title}
      text={mandatory ? WHY[source][audience] : null}
      onDismiss={giveUp}
      actions={
        (canInstall && <PosButton label="Aggiorna ora" onPress={updates.install} />) ||
        (giveUp && <PosButton label="Più tardi" variant="outlined" color="neutral" onPress={giveUp} />)
      }
      cancel={canRetry && <PosButton label="Riprova ora" variant="outlined" color="neutral" onPress={updates.retry} />}
    >
      {progress}
      {source === 'native' && outcomeText && (
        <PosText variant="caption" tone="danger" style={styles.outcome}>
          {outcomeText}
        </PosText>
      )}
    </PosDialog>
  );
}

/** In the app's own window: another one could outlive the scripts that opened it. */
const RestartVeil = ({ title, children }: { title: string; children: ReactNode }) => (
  <PosVeil style={styles.veil}>
    <Panel style={styles.panel}>
      <Row center>
        <PosIcon name="download" tone="primary" size="title" />
        <PosText weight="medium">{title}</PosText>
      </Row>
      {children}
    </Panel>
  </PosVeil>
);

const styles = StyleSheet.create({
  veil: {
    ...StyleSheet.absoluteFill,
    alignItems: 'center',
    justifyContent: 'center',
    padding: spacing.lg,
    backgroundColor: colors.scrim,
  },
  panel: { width: '100%', maxWidth: UPDATE_DIALOG_WIDTH_DP, gap: spacing.md },
  outcome: { marginTop: spacing.md },
});
