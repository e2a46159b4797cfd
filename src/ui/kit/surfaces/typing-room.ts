import { useState } from 'react';
import type { LayoutChangeEvent } from 'react-native';
import { useKeyboardVisible } from '../keyboard-visible';

/** With less than this a window has no room for its heading over what is typed, and then none for its buttons either. */
const WITH_HEAD_DP = 320;
const WITH_BUTTONS_DP = 200;

const roomIn = (heightDp: number) => ({ head: heightDp >= WITH_HEAD_DP, buttons: heightDp >= WITH_BUTTONS_DP });

const AMPLE = roomIn(Infinity);

/**
 * What a window has room for beside its form. On a low screen the soft keyboard takes more than half, and nobody would see
 * what they type.
 */
export function useTypingRoom(hasForm: boolean) {
  const isTyping = useKeyboardVisible();
  const [room, setRoom] = useState(AMPLE);
  const onLayout = ({ nativeEvent }: LayoutChangeEvent) => {
    const now = roomIn(nativeEvent.layout.height);
    if (now.head !== room.head || now.buttons !== room.buttons) setRoom(now);
  };
  return { room: isTyping && hasForm ? room : AMPLE, onLayout };
}
