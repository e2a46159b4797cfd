import type { TextInputProps } from 'react-native';
import { FormField } from '../../customers/form/form-field';

interface FieldProps extends TextInputProps {
  label: string;
  value: string;
  /** Of the room that a row has. */
  parts?: number;
  minWidth?: number;
}

export const Field = ({ parts = 1, minWidth = 140, ...field }: FieldProps) => (
  <FormField {...field} isWrong={false} parts={parts} minWidth={minWidth} />
);
