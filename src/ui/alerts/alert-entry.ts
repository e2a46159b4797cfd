import type { ReactNode } from 'react';
import type { IconName } from '../kit/text/icon-glyphs';

export type AlertKind =
  | 'unregistered-card'
  | 'overpaid'
  | 'trouble'
  | 'unsettled-prints'
  | 'prebill'
  | 'hub'
  | 'offline'
  | 'work';

/** Something that the operator must see or act on. */
export interface AlertEntry {
  /** No two entries share one. */
  id: AlertKind | `${AlertKind}:${string}`;
  label: string;
  /** How many things it stands for. */
  count: number;
  severity: 'danger' | 'warning';
  /** Something stands still until somebody sees to it: that is told before any question. */
  standsStill?: boolean;
  icon: IconName;
  /** What it is about, and the buttons to do something about it. */
  detail: ReactNode;
}

export interface ChosenAlert {
  lead: AlertEntry;
  /** What the other entries stand for together. */
  extra: number;
}

/** The pill has room for one entry: what stands still, else the first danger, or the first of all where there is none. */
export function chooseAlertPill(entries: readonly AlertEntry[]): ChosenAlert | null {
  const lead =
    entries.find(({ standsStill }) => standsStill) ??
    entries.find(({ severity }) => severity === 'danger') ??
    entries[0];
  if (!lead) return null;
  return { lead, extra: entries.reduce((total, { count }) => total + count, 0) - lead.count };
}
