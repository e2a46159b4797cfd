import { loadAsync } from 'expo-font';

export const ICON_FONT = 'lucide';

/** To be awaited before the first screen: an icon drawn without its font is an empty box. */
export function loadIconFont(): Promise<void> {
  return loadAsync({ [ICON_FONT]: require('lucide-static/font/lucide.ttf') });
}
