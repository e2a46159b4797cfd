import type { RegisterAction } from './register-action';

export type Explain = (title: string, body: string) => void;

interface Press {
  reason: string | undefined;
  press(): void;
}

/** While it's off, a tap tells why. */
export const explainingAction = (
  { reason, press }: Press,
  { explain, title }: { explain: Explain; title: string },
): RegisterAction => ({
  onPress: reason === undefined ? press : () => explain(title, reason),
  reason,
  offBehaviour: 'explain',
});

/** While it's off, a tap does nothing. */
export const heldAction = ({ reason, press, longPress }: Press & { longPress?: () => void }): RegisterAction =>
  reason === undefined
    ? { onPress: press, onLongPress: longPress, offBehaviour: 'hold' }
    : { onPress: stayPut, reason, offBehaviour: 'hold' };

const stayPut = () => {};
