import { View } from 'react-native';
import { PosText } from '../../../ui/kit/text/pos-text';
import { RadioRow } from '../../detail/office/sections/plan/radio-row';

interface ChoiceProps {
  question: string;
  options: readonly { label: string; on: boolean; onPress: () => void }[];
}

export const Choice = ({ question, options }: ChoiceProps) => (
  <View accessibilityRole="radiogroup">
    <PosText weight="medium">{question}</PosText>
    {options.map((option, place) => (
      <RadioRow key={place} {...option} />
    ))}
  </View>
);
