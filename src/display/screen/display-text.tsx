import { StyleSheet, Text, type TextProps } from 'react-native';
import { colors, fontSize, fontWeight, line } from '../../ui/kit/theme';

interface DisplayTextProps extends TextProps {
  size?: number;
  weight?: keyof typeof fontWeight;
  color?: keyof typeof colors;
}

/** The guests read from afar, whatever text size the operator works with. */
export const DisplayText = ({
  size = fontSize.customerLine,
  weight = 'medium',
  color = 'text',
  style,
  ...text
}: DisplayTextProps) => (
  <Text
    allowFontScaling={false}
    {...text}
    style={[
      styles.text,
      { fontSize: size, lineHeight: line(size), fontWeight: fontWeight[weight], color: colors[color] },
      style,
    ]}
  />
);

const styles = StyleSheet.create({ text: { includeFontPadding: false } });
