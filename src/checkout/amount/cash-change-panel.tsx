import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { CASH_DENOMINATIONS, computeCashChange, sumCashReceived, type CashCount } from '../../domain/money/cash-change';
import { formatCents } from '../../domain/money/cents';
import { parseHundredths } from '../../domain/money/typed-number';
import { PosButton } from '../../ui/kit/controls/pos-button';
import { PosDigitPad } from '../../ui/kit/controls/pos-digit-pad';
import { PosIconButton } from '../../ui/kit/controls/pos-icon-button';
import { Tile } from '../../ui/kit/controls/tile';
import { Row } from '../../ui/kit/layout/row';
import { Stack } from '../../ui/kit/layout/stack';
import { useIsPhone } from '../../ui/kit/screen-class';
import { PosText, type PosTextProps } from '../../ui/kit/text/pos-text';
import { colors, fontSize, line, radius, spacing } from '../../ui/kit/theme';
import { amountTextAfterKey } from './amount-text';

/** What a guest has handed over. */
export interface ReceivedCash {
  /** The notes and coins that were tapped. */
  counts: CashCount;
  /** Whatever else was typed. */
  otherCents: number;
}

export const NO_CASH: ReceivedCash = { counts: {}, otherCents: 0 };

export const receivedCents = ({ counts, otherCents }: ReceivedCash): number => sumCashReceived(counts) + otherCents;

export interface CashChangePanelProps {
  dueCents: number;
  dueLabel: string;
  received: ReceivedCash;
  /** Fast taps count one on top of the other. */
  onReceive(change: (received: ReceivedCash) => ReceivedCash): void;
}

const FIRST_NOTE_CENTS = 500;
const NOTES = CASH_DENOMINATIONS.filter((cents) => cents >= FIRST_NOTE_CENTS);
const COINS = CASH_DENOMINATIONS.filter((cents) => cents < FIRST_NOTE_CENTS);

/** Counts notes and coins, and says the change. */
export function CashChangePanel({ dueCents, dueLabel, received, onReceive }: CashChangePanelProps) {
  const [isTyping, type] = useState(false);
  const isPhone = useIsPhone();
  const { counts, otherCents } = received;
  const count = (cents: number, by: 1 | -1) =>
    onReceive((before) => ({ ...before, counts: stepPieces(before.counts, cents, by) }));
  const addOther = (cents: number) => onReceive((before) => ({ ...before, otherCents: before.otherCents + cents }));
  const sums = { dueCents, dueLabel, receivedCents: receivedCents(received) };
  if (isTyping) return <OtherAmount {...sums} onAdd={addOther} onClose={() => type(false)} />;
  return (
    <View style={styles.panel}>
      <Summary {...sums} isStacked={isPhone} />
      <Pieces title="Banconote" denominations={NOTES} counts={counts} onCount={count} />
      <Pieces title="Monete" denominations={COINS} counts={counts} onCount={count} />
      <PosText variant="caption">Tocca un taglio per aggiungerlo, tienilo premuto per toglierne uno.</PosText>
      {otherCents > 0 && (
        <Row center>
          <PosText>{`Altro ${formatCents(otherCents)}`}</PosText>
          <PosIconButton
            icon="x"
            label="Togli l’altro importo"
            onPress={() => onReceive((before) => ({ ...before, otherCents: 0 }))}
          />
        </Row>
      )}
      <Row wrap>
        <PosButton
          label="Altro importo"
          leadingIcon="plus"
          variant="outlined"
          color="neutral"
          onPress={() => type(true)}
        />
        <PosButton
          label="Azzera"
          variant="outlined"
          color="neutral"
          disabledReason={sums.receivedCents === 0 ? 'Non ci sono contanti da azzerare.' : null}
          onPress={() => onReceive(() => NO_CASH)}
        />
      </Row>
    </View>
  );
}

/** One piece more or less. A denomination without pieces isn't in the count. */
function stepPieces(counts: CashCount, cents: number, by: 1 | -1): CashCount {
  const { [cents]: pieces = 0, ...others } = counts;
  return pieces + by > 0 ? { ...others, [cents]: pieces + by } : others;
}

interface SummaryProps {
  dueCents: number;
  dueLabel: string;
  receivedCents: number;
}

function Summary({ dueCents, dueLabel, receivedCents: received, isStacked }: SummaryProps & { isStacked: boolean }) {
  const change = computeCashChange(dueCents, received);
  const isMissing = change < 0;
  return (
    <View style={[styles.summary, isStacked && styles.stacked]}>
      <Row gap="lg">
        <Figure label={dueLabel} cents={dueCents} />
        <Figure label="Ricevuti" cents={received} />
      </Row>
      <Figure
        label={isMissing ? 'Mancano' : 'Resto'}
        cents={Math.abs(change)}
        tone={isMissing ? 'danger' : 'primary'}
        style={styles.change}
      />
    </View>
  );
}

const Figure = ({ label, cents, ...text }: PosTextProps & { label: string; cents: number }) => (
  <View>
    <PosText variant="caption" tone={text.tone}>
      {label}
    </PosText>
    <PosText variant="title" weight="bold" {...text} style={[styles.figure, text.style]}>
      {formatCents(cents)}
    </PosText>
  </View>
);

interface PiecesProps {
  title: string;
  denominations: readonly number[];
  counts: CashCount;
  onCount(cents: number, by: 1 | -1): void;
}

function Pieces({ title, denominations, counts, onCount }: PiecesProps) {
  return (
    <Stack>
      <PosText variant="caption">{title}</PosText>
      <Row wrap>
        {denominations.map((cents) => {
          const label = cents % 100 === 0 ? `€${cents / 100}` : formatCents(cents);
          const pieces = counts[cents];
          return (
            <Tile
              key={cents}
              accessibilityLabel={pieces ? `${label}, ${pieces}` : label}
              selected={pieces !== undefined}
              onPress={() => onCount(cents, 1)}
              onLongPress={() => onCount(cents, -1)}
              style={styles.tile}
            >
              <PosText weight="medium">{label}</PosText>
              {pieces !== undefined && (
                <PosText variant="caption" weight="bold" tone="onAccent" style={styles.badge}>
                  {pieces}
                </PosText>
              )}
            </Tile>
          );
        })}
      </Row>
    </Stack>
  );
}

interface OtherAmountProps extends SummaryProps {
  onAdd(cents: number): void;
  onClose(): void;
}

function OtherAmount({ onAdd, onClose, ...sums }: OtherAmountProps) {
  const [entry, setEntry] = useState('');
  const cents = parseHundredths(entry);
  const isPhone = useIsPhone();
  return (
    // Below the sums, the end of the pad would lie out of sight on a low screen.
    <View style={isPhone ? styles.panel : styles.columns}>
      <View style={[styles.panel, !isPhone && styles.half]}>
        <Summary {...sums} isStacked />
        <PosText variant="title" weight="bold" accessibilityLiveRegion="polite" style={styles.figure}>
          {entry ? `€${entry}` : formatCents(0)}
        </PosText>
        <Row wrap>
          <PosButton label="Chiudi" variant="outlined" color="neutral" onPress={onClose} />
          <PosButton
            label="Aggiungi"
            disabledReason={cents === null ? 'Batti un importo.' : null}
            reasonHidden
            onPress={() => {
              onAdd(cents!);
              onClose();
            }}
          />
        </Row>
      </View>
      <PosDigitPad
        compact
        onKey={(key) => setEntry((before) => amountTextAfterKey(before, key))}
        style={!isPhone && styles.half}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  panel: { gap: spacing.md },
  columns: { flexDirection: 'row', gap: spacing.md },
  half: { flex: 1 },
  summary: { flexDirection: 'row', alignItems: 'flex-end', gap: spacing.lg },
  // A sum that moved to the next line as it grows would push the notes away from under the finger.
  stacked: { flexDirection: 'column', alignItems: 'flex-start', gap: spacing.sm },
  figure: { fontVariant: ['tabular-nums'] },
  change: { fontSize: fontSize.hero, lineHeight: line(fontSize.hero) },
  tile: { flexGrow: 1, minWidth: 60, minHeight: 56 },
  badge: {
    position: 'absolute',
    top: 2,
    right: 2,
    minWidth: 20,
    paddingHorizontal: spacing.xs,
    textAlign: 'center',
    borderRadius: radius.full,
    backgroundColor: colors.primary,
  },
});
