/** The languages a menu can be offered in, each by its own name. */
export const MENU_LANGUAGES = [
  { code: 'it', label: 'Italiano' },
  { code: 'en', label: 'English' },
  { code: 'de', label: 'Deutsch' },
  { code: 'fr', label: 'Français' },
  { code: 'es', label: 'Español' },
  { code: 'pt', label: 'Português' },
  { code: 'nl', label: 'Nederlands' },
  { code: 'pl', label: 'Polski' },
  { code: 'ro', label: 'Română' },
  { code: 'el', label: 'Ελληνικά' },
  { code: 'ru', label: 'Русский' },
  { code: 'uk', label: 'Українська' },
  { code: 'ar', label: 'العربية' },
  { code: 'zh', label: '中文' },
  { code: 'ja', label: '日本語' },
  { code: 'ko', label: '한국어' },
] as const;

export type MenuLanguage = (typeof MENU_LANGUAGES)[number]['code'];

export const DEFAULT_MENU_LANGUAGE: MenuLanguage = 'it';

export const isMenuLanguage = (value: unknown): value is MenuLanguage =>
  MENU_LANGUAGES.some(({ code }) => code === value);

export const menuLanguageLabel = (code: string): string =>
  MENU_LANGUAGES.find((language) => language.code === code)?.label ?? code;

/** The menu's own language first, and then its translations. */
export const offeredMenuLanguages = (primary: string, enabled: readonly string[]): string[] => [
  primary,
  ...MENU_LANGUAGES.map(({ code }) => code).filter((code) => code !== primary && enabled.includes(code)),
];
