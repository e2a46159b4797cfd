/*
 * Shows the card terminal's state, the latest charges and the tools to probe, question and test
 * it. The stored charges feed both the list and the section of unclear ones, while a single
 * activity state disables the buttons of all three tools. The child components build the work, but
 * hand it up to be run here, so that two of them don't use the terminal at once.
 */
import { useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { counted } from '../../domain/counted';
import { useOneAtATime } from '../../ui/use-one-at-a-time';
import { PosButton } from '../../ui/kit/controls/pos-button';
import { Panel } from '../../ui/kit/surfaces/panel';
import { Screen } from '../../ui/kit/surfaces/screen';
import { PosText } from '../../ui/kit/text/pos-text';
import { spacing } from '../../ui/kit/theme';
import { useStored } from '../../ui/use-stored';
import type { CardScreenProps } from '../card-screen-props';
import { recentTxs } from '../ledger/card-tx';
import { CardTxList } from './card-tx-list';
import { TerminalProbe } from './terminal-probe';
import { BUSY_TEXTS } from './terminal-texts';
import { TestCharge } from './test-charge';
import { trialOffReason } from './trial-off-reason';
import { UnclearCharges } from './unclear-charges';

/**
 * The unclear charges are picked from these same rows, so this number limits them too.
 */
const MOST_ROWS = 12;
/**
 * The column fills a narrower screen and stops growing here.
 */
const PAGE_WIDTH_DP = 720;

/**
 * Tied to the texts, so a new activity can't be run without a sentence that explains the wait.
 */
type CardActivity = keyof typeof BUSY_TEXTS;

/** The card terminal of a till: how it is, what was charged on it last, and what nobody is sure of. */
export function CardScreen({ terminal, unusableReason, sourceNote, onBack }: CardScreenProps) {
  const [activity, setActivity] = useState<CardActivity | null>(null);
  const [, runAlone] = useOneAtATime();
  const txs = useStored((db) => recentTxs(db, MOST_ROWS));
  // Null while nothing runs, which leaves the buttons enabled as far as this reason goes.
  const busyReason = activity && BUSY_TEXTS[activity];

  /** A terminal does one thing at a time. */
  const run = (next: CardActivity, work: () => Promise<void>) =>
    void runAlone(async () => {
      // Set inside the exclusive run, so the text shown belongs to the work that really started.
      // The work has to handle its own failures, since the reset comes after it.
      setActivity(next);
      await work();
      setActivity(null);
    });

  // Holds back only the probe and the test charge, where it comes before the busy text. Questions
  // about unclear charges get just the busy reason, so they stay possible when a trial isn't.
  const blockReason = useStored((db) => trialOffReason(db, terminal, unusableReason), [terminal, unusableReason]);
  const unclear = txs.filter(({ state }) => state === 'unknown');
  return (
    <Screen>
      <ScrollView contentContainerStyle={styles.page}>
        <View style={styles.column}>
          <View style={styles.head}>
            <PosText variant="display" weight="bold" accessibilityRole="header">
              Terminale carta
            </PosText>
            <PosButton label="‹ torna indietro" color="neutral" variant="outlined" onPress={onBack} />
          </View>
          <TerminalProbe
            {...{ terminal, unusableReason, sourceNote }}
            offReason={blockReason ?? busyReason}
            onProbe={(probe) => run('probe', probe)}
          />
          {unclear.length > 0 && (
            <PosText variant="title" weight="bold" tone="danger">
              {counted(unclear.length, 'transazione da chiarire', 'transazioni da chiarire')}
            </PosText>
          )}
          <UnclearCharges txs={unclear} offReason={busyReason} onAsk={(question) => run('ask', question)} />
          <Panel style={styles.list}>
            <PosText variant="title" weight="medium">
              Ultime transazioni
            </PosText>
            <CardTxList txs={txs} />
          </Panel>
          <TestCharge offReason={blockReason ?? busyReason} onCharge={(charge) => run('test', charge)} />
        </View>
      </ScrollView>
    </Screen>
  );
}

const styles = StyleSheet.create({
  page: { alignItems: 'center', padding: spacing.lg },
  column: { width: '100%', maxWidth: PAGE_WIDTH_DP, gap: spacing.md },
  head: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    justifyContent: 'space-between',
    gap: spacing.sm,
  },
  list: { gap: spacing.sm },
});
