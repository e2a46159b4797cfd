import { PixelRatio } from 'react-native';
import { scaledFontSize, useTextScale } from '../../../ui/kit/text/text-scale';
import { fontSize } from '../../../ui/kit/theme';
import { fitRegisterButton, type LabelledButton } from './button-content';

/** What a button shows and how large its label is, at the text size of its place on the register. */
export function useButtonFit(variant: 'body' | 'caption', button: Omit<LabelledButton, 'labelSize'>) {
  // The device enlarges every text once more.
  const deviceScale = PixelRatio.getFontScale();
  const usualSize = scaledFontSize(fontSize[variant], useTextScale());
  const { content, labelSize } = fitRegisterButton({ ...button, labelSize: usualSize * deviceScale });
  return { content, labelSize: labelSize / deviceScale };
}
