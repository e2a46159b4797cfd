import { businessOf, type AtLocation } from '../../at-location';
import type { CloudContext } from '../../context';
import { refusal } from '../../refusal';
import type { Records } from '../../records';

export interface Input<Fields> {
  input: AtLocation & Fields;
}

export const badRequest = (message: string) => refusal('BAD_REQUEST', undefined, { message });

/** The record that a call names, as long as it belongs to the caller's business. */
export function ownRecord<Kept extends { id: string; businessId: string }>(
  context: CloudContext,
  at: AtLocation,
  records: Records<Kept>,
  id: string,
): Kept {
  const record = records.get(id);
  if (record?.businessId !== businessOf(context, at)) throw badRequest(`${id} not found`);
  return record;
}

export function requiredName(name: string): string {
  if (!name.trim()) throw badRequest('name is required');
  return name.trim();
}

export function checkedColor(color: string | null | undefined): string | undefined {
  if (color != null && !/^#[0-9A-F]{6}$/.test(color)) throw badRequest(`${color} is no colour`);
  return color ?? undefined;
}

/** Every id of the list and no other, or somebody's dish would vanish from the menu. */
export function checkReordered(current: readonly string[], wanted: readonly string[]): void {
  const same = wanted.length === current.length && new Set(wanted).size === wanted.length;
  if (!same || !wanted.every((id) => current.includes(id))) throw badRequest('The list has changed: read it again');
}
