import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { executeGraphql } from '../../../api/execute-graphql';
import { PosAssetFaultReasonsDocument, PosReportAssetFaultDocument } from '../../../api/operations/works/assets';
import { GENERIC_FAULT_REASONS } from '../../../domain/works/assets/problem-reasons';
import { workErrorText } from '../../../sync/refusals/work-error-text';
import { PosPressable } from '../../../ui/kit/controls/pos-pressable';
import { PosTextInput } from '../../../ui/kit/controls/pos-text-input';
import { REASON_CARD_DP } from '../../../ui/kit/sizes';
import { PosText } from '../../../ui/kit/text/pos-text';
import { colors, shape, spacing, stroke } from '../../../ui/kit/theme';
import { useTill } from '../../../ui/navigation/till';
import { DetailScreen } from '../../../ui/pages/detail/detail-screen';
import { useRemoteQuery } from '../../../ui/remote/use-remote-query';
import { useOneAtATime } from '../../../ui/use-one-at-a-time';
import { useFieldOnline } from '../../data/on-device/use-field-online';
import { useLeaveWhenDone } from '../../planning/form/page/use-leave-when-done';
import { MessagePage } from '../message-page';
import { createReportIds } from './report-ids';

const NOTE_LIMIT = 2000;
const OFFLINE_TEXT = 'Senza rete il guasto non parte: riprova quando torna la connessione.';

async function fetchReasons(locationId: string): Promise<readonly string[]> {
  const { location } = await executeGraphql(PosAssetFaultReasonsDocument, { locationId });
  return location?.assetFaultReasons.length ? location.assetFaultReasons : GENERIC_FAULT_REASONS;
}

/** Tells the office that something is wrong with an asset. */
export function AssetFaultScreen({ assetId }: { assetId: string }) {
  const { locationId } = useTill();
  const { state, refetch } = useRemoteQuery(locationId, () => fetchReasons(locationId));
  if (state.status === 'loading') return <MessagePage text="Carico i motivi…" />;
  if (state.status === 'error') {
    return <MessagePage text={workErrorText(state.error)} onRetry={() => void refetch()} />;
  }
  return <FaultForm assetId={assetId} reasons={state.data} />;
}

interface FaultFormProps {
  assetId: string;
  reasons: readonly string[];
}

function FaultForm({ assetId, reasons }: FaultFormProps) {
  const { locationId } = useTill();
  const online = useFieldOnline();
  const [idOf] = useState(createReportIds);
  const [reason, setReason] = useState<string | null>(null);
  const [note, setNote] = useState('');
  const [problem, setProblem] = useState<string | null>(null);
  const [isSending, run] = useOneAtATime();
  const [isSent, leave] = useLeaveWhenDone();

  async function send(): Promise<void> {
    if (reason === null || isSent) return;
    if (!online) return setProblem(OFFLINE_TEXT);
    setProblem(null);
    const body = note.trim();
    try {
      const report = { assetId, reason, ...(body && { body }) };
      await executeGraphql(PosReportAssetFaultDocument, { locationId, input: { ...report, id: idOf(report) } });
      leave();
    } catch (error) {
      setProblem(workErrorText(error));
    }
  }

  const missing = reason === null ? 'Scegli cosa non va' : null;
  return (
    <DetailScreen
      centered
      hint={
        problem && (
          <PosText tone="danger" accessibilityRole="alert">
            {problem}
          </PosText>
        )
      }
      actions={[
        {
          label: 'Guasto',
          isMain: true,
          disabledReason: isSending ? 'Sto inviando la segnalazione' : missing,
          onPress: () => void run(send),
        },
      ]}
    >
      <PosText variant="title" weight="bold" accessibilityRole="header">
        Cosa non va?
      </PosText>
      <View accessibilityRole="radiogroup" style={styles.reasons}>
        {reasons.map((text) => (
          <View key={text} style={styles.half}>
            <PosPressable
              accessibilityRole="radio"
              accessibilityLabel={text}
              accessibilityState={{ checked: text === reason }}
              onPress={() => setReason(text)}
              style={[styles.reason, text === reason && styles.chosen]}
            >
              <PosText weight="medium" style={styles.text}>
                {text}
              </PosText>
            </PosPressable>
          </View>
        ))}
      </View>
      <PosText variant="caption" tone="muted">
        I motivi li sceglie l’azienda, in Assets › Impostazioni.
      </PosText>
      <PosTextInput
        accessibilityLabel="Nota"
        placeholder="Nota (facoltativa)"
        multiline
        maxLength={NOTE_LIMIT}
        value={note}
        onChangeText={setNote}
      />
    </DetailScreen>
  );
}

const GAP = spacing.sm;

const styles = StyleSheet.create({
  reasons: { flexDirection: 'row', flexWrap: 'wrap', margin: -GAP / 2 },
  half: { width: '50%', padding: GAP / 2 },
  reason: {
    flexGrow: 1,
    minHeight: REASON_CARD_DP,
    alignItems: 'center',
    justifyContent: 'center',
    padding: spacing.sm,
    borderWidth: stroke.thin,
    borderColor: colors.border,
    borderRadius: shape.tile,
    backgroundColor: colors.surface,
  },
  chosen: { borderWidth: stroke.thick, borderColor: colors.primary },
  text: { textAlign: 'center' },
});
