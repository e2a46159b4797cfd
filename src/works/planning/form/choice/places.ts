import { compareItalian } from '../../../../domain/catalogue/italian-order';
import { COUNTRY_NAMES, ISO_COUNTRY_CODES } from '../../../../domain/fiscal-identity/countries';
import { ITALIAN_PROVINCES } from '../../../../domain/fiscal-identity/provinces';
import type { ChoiceItem } from './search-choices';

export const countryLabel = (code: string): string => COUNTRY_NAMES[code] ?? code;

/** Italy first, then the rest of the world by name. */
export function countryChoices(): ChoiceItem[] {
  const others = ISO_COUNTRY_CODES.filter((code) => code !== 'IT');
  return ['IT', ...others.toSorted((a, b) => compareItalian(countryLabel(a), countryLabel(b)))].map((code) => ({
    key: code,
    label: countryLabel(code),
  }));
}

const PROVINCE_CHOICES: readonly ChoiceItem[] = ITALIAN_PROVINCES.map(({ code, name }) => ({
  key: code,
  label: `${code} – ${name}`,
}));

export const provinceChoices = (): readonly ChoiceItem[] => PROVINCE_CHOICES;

export const provinceLabel = (code: string): string => PROVINCE_CHOICES.find(({ key }) => key === code)?.label ?? code;
