import { StyleSheet } from 'react-native';
import { useIsLow } from '../../ui/kit/screen-class';

const styles = StyleSheet.create({
  row: { flexDirection: 'row' },
  half: { flex: 1 },
  // The halves are equally high, and the tabs stand between them.
  between: { display: 'contents' },
});

const BELOW = { ground: undefined, lower: styles.between, orderShare: 1 };
const BESIDE = { ground: styles.row, lower: styles.half, orderShare: 0.5 };

/** How a register for a hand is divided: what is sold stands under the order, and beside it on a phone on its side. */
export const useHalves = () => (useIsLow() ? BESIDE : BELOW);
