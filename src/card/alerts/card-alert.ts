import { Observed } from '../../ui/kit/observed';

/** Something about a card that the operator has to know before going on. */
export interface CardAlert {
  title: string;
  body: string;
  /** Absent where there is nothing to decide. */
  onConfirm?: () => void;
}

/** A new alert takes the place of the one that is shown: what that one asked is then never done. */
export const cardAlert = new Observed<CardAlert | null>(null);

export const raiseCardAlert = (alert: CardAlert): void => cardAlert.set(alert);
