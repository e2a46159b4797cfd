import { Observed } from '../../platform/observed';

/** Something about a card that the operator has to know before going on. */
export interface CardAlert {
  title: string;
  body: string;
  /** Absent where there is nothing to decide. */
  onConfirm?: () => void;
}

/** They are read one after the other: none takes the place of one that nobody has read. */
export const cardAlerts = new Observed<readonly CardAlert[]>([]);

export const raiseCardAlert = (alert: CardAlert): void => cardAlerts.set([...cardAlerts.get(), alert]);

/** Answers false for one that was read before: of two quick taps only the first counts. */
export function readCardAlert(alert: CardAlert): boolean {
  const alerts = cardAlerts.get();
  const others = alerts.filter((other) => other !== alert);
  cardAlerts.set(others);
  return others.length < alerts.length;
}
