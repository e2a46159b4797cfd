import type { TextStyle } from 'react-native';

/** The factor of each text size that the register can be set to. */
export { REGISTER_TEXT_SCALE as textScale } from '../../domain/register/layout/appearance';

export const spacing = { xs: 4, sm: 8, md: 16, lg: 24 } as const;

export const radius = { sm: 8, lg: 16, full: 999 } as const;

/** Corner radius by kind of element. */
export const shape = { field: 10, tile: 12, card: 14 } as const;

/** Corner radius of the parts that float above the page. */
export const floatRadius = { bar: 14, button: 11, panel: 24, row: 12 } as const;

export const stroke = { thin: 1, thick: 2 } as const;

export const opacity = { dimmed: 0.4 } as const;

/** Letter spacing of upper-case overline titles. */
export const overlineTracking = 1;

export const fontSize = {
  overline: 11,
  badge: 12,
  caption: 13,
  small: 14,
  label: 15,
  body: 16,
  accountName: 17,
  compactTitle: 18,
  title: 20,
  dialogTitle: 22,
  lockTitle: 24,
  customerLine: 26,
  display: 28,
  heading: 30,
  hero: 40,
  clock: 56,
  customerAmount: 56,
  customerTotal: 88,
  customerTotalLarge: 104,
} as const;

export const fontWeight = { regular: '400', medium: '600', bold: '700', heavy: '800' } as const satisfies Record<
  string,
  TextStyle['fontWeight']
>;

export const colors = {
  background: '#FFFFFF',
  surface: '#FFFFFF',
  canvas: '#FAFAF9',
  surfaceSoft: '#F2F3F5',
  text: '#1C252E',
  muted: '#637381',
  settled: '#919EAB',
  onAccent: '#FFFFFF',
  link: '#A33000',

  border: '#DFE3E8',
  fieldBorder: '#D5D8DD',
  hairline: '#E7E8EA',
  hairlineSoft: '#F0F1F3',
  dangerBorder: '#E7B4B4',

  ink: '#15171C',
  inkSoft: '#2A2D35',
  inkMuted: '#8D929C',
  inkLine: '#3A3E47',
  onInkSoft: '#D5D8DD',
  onInkMuted: '#B9BDC6',
  selectedOnInk: '#FF7A3D',

  primary: '#D63F00',
  primarySoft: '#D63F0029',
  primaryWash: '#FCEBE3',
  primaryStrong: '#6B2000',
  primaryDeep: '#7A2400',

  danger: '#A81616',
  dangerSoft: '#A8161629',
  dangerStrong: '#5C0C0C',

  success: '#118D57',
  successSoft: '#118D5729',
  successStrong: '#0C6B42',

  info: '#00B8D9',
  infoSoft: '#00B8D929',
  infoStrong: '#006C9C',

  warning: '#FFAB00',
  warningSoft: '#FFAB0029',
  warningStrong: '#B76E00',
  warningDeep: '#7A4A00',

  syncOk: '#1E7A46',
  syncQueued: '#C25E00',
  syncOffline: '#D93025',

  menuText: '#3D434D',
  menuActive: '#FFF1EA',
  menuActiveText: '#B33400',
  barContext: '#5F6672',
  barEdge: '#15171C0A',

  alertWash: '#FDECEA',
  alertText: '#A11A12',

  tableBilling: '#0B6BCB',
  tableBillingSoft: '#E6F0FA',
  tableBillingText: '#08457F',

  scrim: '#1C252E99',
  menuScrim: '#15171C59',
  drawerVeil: '#15171C2E',
  pressed: '#1C252E14',
} as const;

export const floatShadow = {
  bar: {
    elevation: 4,
    shadowColor: colors.ink,
    shadowOffset: { width: 0, height: 4 },
    shadowOpacity: 0.08,
    shadowRadius: 9,
  },
  panel: {
    elevation: 12,
    shadowColor: colors.ink,
    shadowOffset: { width: 0, height: 12 },
    shadowOpacity: 0.16,
    shadowRadius: 20,
  },
} as const;

export const customerDisplaySize = {
  logoIdle: 160,
  logoSide: 120,
  logoLarge: 120,
  logoQr: 80,
  sideColumn: 300,
  largeColumn: 440,
  quantityColumn: 44,
  qrSmall: 400,
  qrLarge: 340,
  dueBar: 12,
  labelTracking: 2,
} as const;

/** The line height that goes with a font size. */
export function line(size: number): number {
  return Math.round(size * 1.4);
}
