import { Field as KitField, type FieldProps } from '../../../ui/kit/forms/field';

/** As the forms of field work show it: the captions stand back behind what was written. */
export const Field = (field: FieldProps) => <KitField tone="muted" weight="medium" {...field} />;
