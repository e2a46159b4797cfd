import {
  HOME_ACTION_COMPACT_DP,
  HOME_MARK_COMPACT_DP,
  HOME_MARK_DP,
  LARGE_ACTION_DP,
  PHONE_ACTION_DP,
} from '../../ui/kit/sizes';
import { fontSize, line } from '../../ui/kit/theme';

const textOf = (size: number) => ({ fontSize: size, lineHeight: line(size) });

/** How large the home screen draws itself. */
export const HOME_SIZES = {
  phone: { mark: HOME_MARK_DP, name: textOf(fontSize.lockTitle), action: { minHeight: PHONE_ACTION_DP } },
  compact: {
    mark: HOME_MARK_COMPACT_DP,
    name: textOf(fontSize.lockTitle),
    action: { minHeight: HOME_ACTION_COMPACT_DP },
  },
  full: { mark: HOME_MARK_DP, name: textOf(fontSize.display), action: { minHeight: LARGE_ACTION_DP } },
};

export type HomeSize = (typeof HOME_SIZES)[keyof typeof HOME_SIZES];
