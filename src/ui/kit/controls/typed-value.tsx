import { useState } from 'react';
import type { StyleProp, TextStyle } from 'react-native';
import { PosTextInput } from './pos-text-input';

interface TypedValueProps<Value extends string | number> {
  /** For assistive technology. */
  label: string;
  value: Value;
  /** The value as people would type it. */
  textOf: (value: Value) => string;
  read: (text: string) => Value | null;
  /** Null while nobody can tell what is meant. */
  onTyped: (value: Value | null) => void;
  style?: StyleProp<TextStyle>;
}

/** A date, a time or a number that is typed in whatever way one is used to, and then stands there as all others do. */
export function TypedValue<Value extends string | number>(field: TypedValueProps<Value>) {
  const { label, value, textOf, read, onTyped, style } = field;
  const [typed, setTyped] = useState<{ text: string; value: Value } | null>(null);
  return (
    <PosTextInput
      accessibilityLabel={label}
      keyboardType="number-pad"
      selectTextOnFocus
      // Once something else has changed the value, what was typed is over.
      value={typed?.value === value ? typed.text : textOf(value)}
      onChangeText={(text) => {
        const meant = read(text);
        setTyped({ text, value: meant ?? value });
        onTyped(meant);
      }}
      onBlur={() => {
        if (typed && read(typed.text) !== null) setTyped(null);
      }}
      style={style}
    />
  );
}
