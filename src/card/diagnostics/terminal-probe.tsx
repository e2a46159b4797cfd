/*
 * Shows the terminal chosen for this till and lets somebody ask it for its state. The button hands
 * the probe to the parent, which decides when it runs; the answer comes back into local state and
 * is rendered below the terminal's address. A failed probe becomes an answer of its own, so the
 * panel can tell "not asked yet" from "doesn't respond".
 */
import { useState } from 'react';
import { StyleSheet } from 'react-native';
import { log } from '../../platform/log';
import { PosButton } from '../../ui/kit/controls/pos-button';
import { Panel } from '../../ui/kit/surfaces/panel';
import { PosText } from '../../ui/kit/text/pos-text';
import { spacing } from '../../ui/kit/theme';
import { useTill } from '../../ui/navigation/till';
import type { CardScreenProps } from '../card-screen-props';
import { NO_TERMINAL_TEXT } from '../card-terminal-usable';
import { probeCardTerminal, type CardTerminalProbe } from '../terminal/ask-card-terminal';
import { terminalDateTimeText, terminalStatusText } from './terminal-texts';
import { TERMINAL_BUSY_TEXT, TERMINAL_UNREACHABLE_TEXT } from './unknown-card-texts';

interface TerminalProbeProps extends Omit<CardScreenProps, 'onBack'> {
  /**
   * Why the button is disabled, or null when it may be pressed.
   */
  offReason: string | null;
  /**
   * Receives the work instead of a plain press, so the parent can keep other terminal work away
   * until the promise ends.
   */
  onProbe: (probe: () => Promise<void>) => void;
}

/**
 * Adds the case in which the probe threw, which the terminal module doesn't report as an answer.
 */
type ShownProbe = CardTerminalProbe | { kind: 'unreachable' };

/** Where the card terminal is, and how it says it is. */
export function TerminalProbe({ terminal, unusableReason, sourceNote, offReason, onProbe }: TerminalProbeProps) {
  const { db } = useTill();
  // Null until the first probe has ended. The last answer stays on show while the next probe runs.
  const [answer, setAnswer] = useState<ShownProbe | null>(null);
  if (!terminal) {
    return (
      <Panel>
        <PosText tone="muted">{NO_TERMINAL_TEXT}</PosText>
      </Panel>
    );
  }
  const probe = async () => {
    // The failure is caught here so that the promise handed to the parent still resolves, and the
    // parent can clear its busy state.
    try {
      setAnswer(await probeCardTerminal(db));
    } catch (error) {
      log.error('diagnostica carta: interrogazione fallita', error);
      setAnswer({ kind: 'unreachable' });
    }
  };
  return (
    <Panel style={styles.panel}>
      <PosText variant="title" weight="medium">
        {terminal.name}
      </PosText>
      <PosText tone="muted">{`${terminal.ip}:${terminal.port} · TID ${terminal.tid ?? '—'}`}</PosText>
      <PosText variant="caption" tone="muted">
        dal catalogo della sede — indirizzo e TID si cambiano su Dispositivi, non da qui
      </PosText>
      {sourceNote && (
        <PosText variant="caption" tone="danger">
          {sourceNote}
        </PosText>
      )}
      {unusableReason && <PosText tone="danger">{unusableReason}</PosText>}
      <Answer probe={answer} />
      <PosButton label="Interroga" disabledReason={offReason} onPress={() => onProbe(probe)} />
      {answer?.kind === 'unreachable' && <PosText tone="muted">{TERMINAL_UNREACHABLE_TEXT}</PosText>}
    </Panel>
  );
}

function Answer({ probe }: { probe: ShownProbe | null }) {
  if (!probe) return <PosText tone="muted">Stato: non ancora interrogato.</PosText>;
  if (probe.kind === 'unreachable') return <PosText tone="danger">Stato: non risponde.</PosText>;
  // Any refusal other than a busy terminal is told as having no terminal.
  if (probe.kind === 'refused')
    return <PosText tone="muted">{probe.reason === 'terminal_busy' ? TERMINAL_BUSY_TEXT : NO_TERMINAL_TEXT}</PosText>;
  const { statusCode, dateTime, swRelease } = probe;
  const { label, detail, warning } = terminalStatusText(statusCode);
  // The date and the release may be missing and are then dropped with their separators. With all
  // three the line reads like "Stato: Operativo · 23/12/26 13:05 · sw 1.2".
  const facts = [label, dateTime && terminalDateTimeText(dateTime), swRelease && `sw ${swRelease}`];
  return (
    <>
      <PosText weight="medium" tone={warning ? 'danger' : 'default'}>
        {`Stato: ${facts.filter(Boolean).join(' · ')}`}
      </PosText>
      <PosText variant="caption" tone="muted">
        {detail}
      </PosText>
      {warning && (
        <PosText variant="caption" tone="danger">
          {warning}
        </PosText>
      )}
    </>
  );
}

const styles = StyleSheet.create({ panel: { gap: spacing.sm } });
