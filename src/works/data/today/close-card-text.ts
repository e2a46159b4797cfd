/*
 * Words the card that asks a technician to close works, in two versions. Before the block it warns
 * with the deadline and the hours left; during it, it counts the works that block apart from the
 * rest and gives the rest a caption. Without a deadline the title stands alone.
 */
import { counted } from '../../../domain/counted';
import { deadlineText } from './deadline-text';
import type { OverdueWorks } from './today-view';

interface CloseCardText {
  title: string;
  text: string | null;
  /** Stands above the works whose deadline is still to come. */
  othersCaption: string | null;
}

export function closeCardText(overdue: OverdueWorks, timeZone: string): CloseCardText {
  return overdue.blocked ? blockedText(overdue, timeZone) : warningText(overdue, timeZone);
}

function warningText({ works, deadlineAt, hoursLeft }: OverdueWorks, timeZone: string): CloseCardText {
  const title = counted(works.length, 'intervento da chiudere', 'interventi da chiudere');
  const text =
    deadlineAt &&
    `Hai 72 ore per chiuderli. Chiudili entro ${deadlineText(deadlineAt, timeZone)}. Mancano ${hoursLeft} ore, poi restano solo questi.`;
  return { title, text, othersCaption: null };
}

function blockedText({ works, deadlineAt }: OverdueWorks, timeZone: string): CloseCardText {
  // Of 3 works with 2 blocking, the title says 'i 2 interventi scaduti' and the caption speaks of
  // the 1 that is left.
  const expired = works.filter(({ blocking }) => blocking).length;
  const these = expired === 1 ? 'questo' : 'questi';
  return {
    title: BLOCKED_TITLES[expired] ?? `Prima chiudi i ${expired} interventi scaduti`,
    text:
      deadlineAt &&
      `Le 72 ore sono scadute ${deadlineText(deadlineAt, timeZone)}. Per tornare a lavorare chiudi ${these}, oppure chiedi una proroga.`,
    othersCaption: othersCaption(works.length - expired),
  };
}

/**
 * From 2 on the lookup misses and the number goes into the title. Zero has its own entry, for a
 * block with no blocking work in the list.
 */
const BLOCKED_TITLES: Partial<Record<number, string>> = {
  0: 'Prima chiudi gli interventi scaduti',
  1: 'Prima chiudi l’intervento scaduto',
};

function othersCaption(others: number): string | null {
  if (others === 0) return null;
  return others === 1
    ? 'Da chiudere anche questo, non ancora scaduto:'
    : `Da chiudere anche questi ${others}, non ancora scaduti:`;
}
