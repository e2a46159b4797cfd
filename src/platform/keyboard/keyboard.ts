import type { ReactNode, Ref } from 'react';
import type { ScrollViewInstance, ScrollViewProps } from 'react-native';

export type KeyboardPhase = 'showing' | 'shown' | 'hidden';

export type KeyboardRoomProps = {
  /** What must stay free above the keyboard. */
  clearance: number;
  children: ReactNode;
};

export type KeyboardScrollProps = ScrollViewProps & {
  ref?: Ref<ScrollViewInstance>;
  /** Scrolls the focused field up until it stands `clearance` above the keyboard. */
  follow: boolean;
  clearance: number;
};

export type KeyboardBarProps = {
  colors: { primary: string; disabled: string; background: string; ripple: string };
};
