import { useWindowDimensions } from 'react-native';
import { useIsPhone } from '../../kit/screen-class';
import { LIST_ROW_DP, LIST_ROW_PHONE_DP } from '../../kit/sizes';
import { scaledFontSize, useTextScale } from '../../kit/text/text-scale';
import { fontSize, line, spacing, stroke } from '../../kit/theme';

/** What a badge takes beyond its text. On a phone one of the lines is for badges. */
const BADGE_EDGES_DP = 4;

/** All rows are as high as one with every line, or a list of thousands couldn't know where a row stands. */
export function useListRowHeight(): number {
  const isPhone = useIsPhone();
  const scale = useTextScale();
  const { fontScale } = useWindowDimensions();
  const texts = line(scaledFontSize(fontSize.body, scale)) + 2 * line(scaledFontSize(fontSize.caption, scale));
  const full = Math.ceil(texts * fontScale) + BADGE_EDGES_DP + 2 * spacing.xs + stroke.thin;
  return Math.max(isPhone ? LIST_ROW_PHONE_DP : LIST_ROW_DP, full);
}
