import { useState } from 'react';
import { PosTextInput, type PosTextInputProps } from '../../../ui/kit/controls/pos-text-input';

const START = { start: 0, end: 0 };

/** Shows the beginning of a text that is longer than the field, until somebody edits it. */
export function StartTextInput({ onFocus, onBlur, ...field }: PosTextInputProps) {
  const [editing, setEditing] = useState(false);
  return (
    <PosTextInput
      {...field}
      selection={editing ? undefined : START}
      onFocus={(event) => {
        setEditing(true);
        onFocus?.(event);
      }}
      onBlur={(event) => {
        setEditing(false);
        onBlur?.(event);
      }}
    />
  );
}
