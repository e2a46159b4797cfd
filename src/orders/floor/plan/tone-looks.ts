import { StyleSheet } from 'react-native';
import type { PosIconTone } from '../../../ui/kit/text/pos-icon';
import { colors, stroke } from '../../../ui/kit/theme';
import type { TableTone } from './table-tone';

const BOXES = StyleSheet.create({
  free: { backgroundColor: colors.surface, borderColor: colors.border, borderWidth: stroke.thin },
  active: { backgroundColor: colors.primaryWash, borderColor: colors.primary, borderWidth: stroke.thick },
  paying: { backgroundColor: colors.tableBillingSoft, borderColor: colors.tableBilling, borderWidth: stroke.thick },
});

const INKS = StyleSheet.create({
  free: { color: colors.ink },
  active: { color: colors.primaryDeep },
  paying: { color: colors.tableBillingText },
});

/** How a table of each tone is drawn, on the plan and in its legend. */
export const TONE_LOOKS: Record<TableTone, { caption: string; box: object; ink: object; icon: PosIconTone }> = {
  free: { caption: 'Libero', box: BOXES.free, ink: INKS.free, icon: 'default' },
  active: { caption: 'Occupato', box: BOXES.active, ink: INKS.active, icon: 'primary' },
  paying: { caption: 'Al conto', box: BOXES.paying, ink: INKS.paying, icon: 'info' },
};
