import { useWindowDimensions } from 'react-native';
import { useTextScale } from '../../../ui/kit/text/text-scale';

/** What the columns take with letters of the usual size, and some room for the name of the work. */
const TABLE_MIN_DP = 1160;

/** Whether all columns of the list have room beside each other. */
export function useHasTable(): boolean {
  const scale = useTextScale();
  const { width, fontScale } = useWindowDimensions();
  return width >= TABLE_MIN_DP * scale * fontScale;
}
