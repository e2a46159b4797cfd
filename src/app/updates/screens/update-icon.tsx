import { useRef, useState } from 'react';
import { StyleSheet, View, type ViewInstance } from 'react-native';
import { PosIconButton } from '../../../ui/kit/controls/pos-icon-button';
import { APP_BAR_BUTTON_DP } from '../../../ui/kit/sizes';
import { colors, floatRadius } from '../../../ui/kit/theme';
import { UPDATE_TEXTS, UpdatePopover, type Corner } from './update-popover';
import { useShownUpdate } from './update-provider';

/** In the app bar: there is an update, and the user chooses its moment. */
export function UpdateIcon() {
  const { chip } = useShownUpdate();
  const place = useRef<ViewInstance>(null);
  const [corner, setCorner] = useState<Corner | null>(null);
  if (!chip) return null;
  const { icon, label } = UPDATE_TEXTS[chip.source];
  const open = () =>
    place.current?.measureInWindow((x, y, width, height) => setCorner({ right: x + width, bottom: y + height }));
  return (
    <View ref={place} collapsable={false}>
      <PosIconButton icon={icon} label={label} tone="default" onPress={open} style={styles.chip} />
      {corner && <UpdatePopover chip={chip} under={corner} onClose={() => setCorner(null)} />}
    </View>
  );
}

const styles = StyleSheet.create({
  chip: {
    width: APP_BAR_BUTTON_DP,
    height: APP_BAR_BUTTON_DP,
    borderRadius: floatRadius.button,
    backgroundColor: colors.surfaceSoft,
  },
});
