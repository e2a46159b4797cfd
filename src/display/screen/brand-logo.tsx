import { useState } from 'react';
import { Image, StyleSheet, View, type ImageSourcePropType, type ImageStyle, type StyleProp } from 'react-native';
import { env } from '../../accounts/session/env';
import { assetPublicUrl } from '../../domain/catalogue/asset-address';
import { colors, radius, stroke } from '../../ui/kit/theme';
import { useCustomerDisplay } from '../state/use-customer-display';

const BRAND_MARK: ImageSourcePropType = require('../../assets/brand-mark.png');

export const pickLogo = (
  logoKey: string | null,
  assetsBase: string,
  fallback: ImageSourcePropType,
): ImageSourcePropType => (logoKey === null ? fallback : { uri: assetPublicUrl(logoKey, assetsBase) });

interface BrandLogoProps {
  logoKey: string | null;
  style?: StyleProp<ImageStyle>;
  /** Of the brand mark, which stands in for a logo that is missing. */
  fallbackStyle?: StyleProp<ImageStyle>;
  resizeMode?: 'contain' | 'cover';
  accessibilityLabel?: string;
}

export function BrandLogo({
  logoKey,
  style,
  fallbackStyle = style,
  resizeMode = 'contain',
  accessibilityLabel,
}: BrandLogoProps) {
  const [failed, setFailed] = useState(false);
  const key = failed ? null : logoKey;
  return (
    <Image
      source={pickLogo(key, env.assetsUrl, BRAND_MARK)}
      style={key === null ? fallbackStyle : style}
      resizeMode={key === null ? 'contain' : resizeMode}
      accessibilityLabel={accessibilityLabel}
      onError={() => setFailed(true)}
    />
  );
}

export function LogoCircle({ diameter }: { diameter: number }) {
  const { logoKey } = useCustomerDisplay().brand;
  return (
    <View style={[styles.circle, { width: diameter, height: diameter }]}>
      <BrandLogo
        logoKey={logoKey}
        style={styles.logo}
        fallbackStyle={styles.mark}
        resizeMode="cover"
        accessibilityLabel="Logo"
      />
    </View>
  );
}

const styles = StyleSheet.create({
  circle: {
    alignItems: 'center',
    justifyContent: 'center',
    overflow: 'hidden',
    borderWidth: stroke.thin,
    borderColor: colors.border,
    borderRadius: radius.full,
    backgroundColor: colors.surface,
  },
  logo: { width: '100%', height: '100%' },
  mark: { width: '65%', height: '55%' },
});
