import { createContext, use, type ReactNode } from 'react';
import {
  REGISTER_TEXT_SCALE,
  registerTextSize,
  registerTileStyle,
  type RegisterAppearance,
  type RegisterButtonStyle,
  type RegisterTextZone,
  type RegisterTileGroup,
} from '../../domain/register/layout/appearance';
import { registerButtonGroup, type RegisterButtonId } from '../../domain/register/layout/buttons';
import { TextScale } from '../../ui/kit/text/text-scale';

const Appearance = createContext<RegisterAppearance | undefined>(undefined);

export interface RegisterAppearanceProviderProps {
  appearance: RegisterAppearance | undefined;
  children: ReactNode;
}

/** Gives everything drawn inside the look that the business chose for its register. */
export const RegisterAppearanceProvider = ({ appearance, children }: RegisterAppearanceProviderProps) => (
  <Appearance value={appearance}>{children}</Appearance>
);

export const useZoneTextScale = (zone: RegisterTextZone): number =>
  REGISTER_TEXT_SCALE[registerTextSize(use(Appearance), zone)];

export const ZoneText = ({ zone, children }: { zone: RegisterTextZone; children: ReactNode }) => (
  <TextScale scale={useZoneTextScale(zone)}>{children}</TextScale>
);

/** Null leaves the button its plain look. */
export const useRegisterButtonStyle = (id: RegisterButtonId): RegisterButtonStyle | null =>
  use(Appearance)?.buttonStyle?.[registerButtonGroup(id)] ?? null;

export const useRegisterTileStyle = (zone: RegisterTileGroup): RegisterButtonStyle =>
  registerTileStyle(use(Appearance), zone);
