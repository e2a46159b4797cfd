import type { DeviceMode } from '../../store/settings/session-choice';

export const PAYMENT_WRITE_PERMISSION = 'payment.write';

/** Whoever may not take payments gets a handheld, chosen or not. */
export const resolveDeviceMode = (of: { canTakePayments: boolean; handheldChosen: boolean }): DeviceMode =>
  of.canTakePayments && !of.handheldChosen ? 'till' : 'handheld';

export const canSwitchDeviceMode = (canTakePayments: boolean): boolean => canTakePayments;

export const canTakePaymentsHere = (of: { hasPaymentWrite: boolean; handheld: boolean }): boolean =>
  of.hasPaymentWrite && !of.handheld;

export const handheldLabel = (tillName: string): string => `Palmare di ${tillName}`;

/** The saved terminal of a handheld is its mother till, that of a till the till itself. */
export const savedMotherId = (savedTerminalId: string | null, savedMode: DeviceMode): string | null =>
  savedMode === 'handheld' ? savedTerminalId : null;
export const savedTillId = (savedTerminalId: string | null, savedMode: DeviceMode): string | null =>
  savedMode === 'till' ? savedTerminalId : null;

type Tills = readonly { id: string }[];

const listed = (tills: Tills, id: string | null) => tills.find((till) => till.id === id)?.id ?? null;

export const defaultMotherTerminalId = (
  tills: Tills,
  of: { savedMotherId: string | null; orderTicketHubTerminalId: string | null },
): string | null =>
  listed(tills, of.savedMotherId) ?? listed(tills, of.orderTicketHubTerminalId) ?? tills[0]?.id ?? null;

export const initialTillTerminalId = (
  tills: Tills,
  savedTerminalId: string | null,
  savedMode: DeviceMode,
): string | null =>
  listed(tills, savedTillId(savedTerminalId, savedMode)) ?? (tills.length === 1 ? tills[0]!.id : null);

function unlessHandheld<Session extends { handheld?: boolean }>(session: Session | null): Session | null {
  return session?.handheld ? null : session;
}

// A handheld leaves all three to its mother till.
export const iotSessionOf = unlessHandheld;
export const printStackSessionOf = unlessHandheld;
export const lanServerSessionOf = unlessHandheld;
