/** The on/off settings of a fiscal printer that are switched by their name. */
export const RT_SWITCH_FLAGS = ['receipt_json', 'x_before_z', 'local_pdf_copy'] as const;
export type RtSwitchFlag = (typeof RT_SWITCH_FLAGS)[number];

export type RtConfigChange =
  /** `at` is local time, YYYY-MM-DDTHH:MM. */
  | { kind: 'datetime'; at: string }
  | { kind: 'vat_rate'; index: number; vatBasisPoints: number }
  | { kind: 'department'; department: number; vatIndex: number; description: string }
  | { kind: 'header'; lines: string[] }
  | { kind: 'ereceipt'; enabled: boolean }
  | { kind: 'flag'; flag: RtSwitchFlag; enabled: boolean }
  | { kind: 'paper_saving'; level: 0 | 1 | 2 }
  /** `time` is HH:MM. */
  | { kind: 'auto_z'; enabled: boolean; time: string };

export type ConfigResult =
  | { ok: true }
  /** "day_open": the printer takes this setting only after a Z closure. */
  | { ok: false; code: 'day_open' }
  | { ok: false; code: 'unsupported' | 'printer_error'; detail: string };

/** How the printer's digital receipts compare with what the back office wants. */
export type SettingsVerdict =
  | { status: 'in_sync' }
  | { status: 'unread'; detail: string }
  /** The printer is digital although paper is configured; that stays as it is. */
  | { status: 'kept'; setting: 'ereceipt' }
  | { status: 'diverged'; setting: 'ereceipt'; reapplied: ConfigResult };
