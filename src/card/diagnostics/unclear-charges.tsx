import { useState } from 'react';
import { useTill } from '../../ui/navigation/till';
import { chargedGuest } from '../alerts/charged-guest';
import type { CardTx } from '../ledger/card-tx';
import { cardTerminalOf } from '../terminal/chosen-terminal';
import { answerUnknownCard, askAboutUnknownCard, type CardAnswer } from './settle-unknown-card';
import { UnknownCard } from './unknown-card';

interface UnclearChargesProps {
  txs: readonly CardTx[];
  /** Why nothing about them can be settled now. */
  offReason: string | null;
  /** Runs a question to a terminal, unless something else is running. */
  onAsk: (question: () => Promise<void>) => void;
  /** Runs an answer once somebody who may give it has agreed. */
  decide?: (answer: () => void) => void;
}

const atOnce = (answer: () => void) => answer();

const NO_TERMINAL_TO_ASK = 'questo terminale non si può interrogare da questa cassa: guarda il suo scontrino.';

/** The charges of which nobody knows whether the guest has paid. */
export function UnclearCharges({ txs, offReason, onAsk, decide = atOnce }: UnclearChargesProps) {
  const { db } = useTill();
  const [note, setNote] = useState<{ id: string; text: string | null } | null>(null);
  const ask = async (id: string) => {
    setNote(null);
    setNote({ id, text: await askAboutUnknownCard(db, id) });
  };
  const answer = (id: string, given: CardAnswer) =>
    decide(() => setNote({ id, text: answerUnknownCard(db, id, given) }));
  return txs.map((tx) => (
    <UnknownCard
      key={tx.id}
      tx={tx}
      guest={tx.orderId && chargedGuest(db, tx.orderId)}
      onAskTerminal={() => onAsk(() => ask(tx.id))}
      onAnswer={(given) => answer(tx.id, given)}
      busyReason={offReason}
      note={note?.id === tx.id ? note.text : null}
      askDisabledReason={cardTerminalOf(db, tx.posId) ? null : NO_TERMINAL_TO_ASK}
    />
  ));
}
