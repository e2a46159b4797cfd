import { AppState } from 'react-native';
import type { Foreground } from './foreground';

export const foreground: Foreground = {
  isActive: () => AppState.currentState === 'active',
  onChange(listener) {
    const subscription = AppState.addEventListener('change', (state) => listener(state === 'active'));
    return () => subscription.remove();
  },
};
