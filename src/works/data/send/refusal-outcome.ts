import type { CommandKind } from '../../../domain/commands/command-kinds';

export const WORK_OVERDUE_BLOCKED_RULE = 'work_overdue_blocked';
export const WORK_CLOSE_INCOMPLETE_RULE = 'work_close_incomplete';
export const NOT_FOUND_RULE = 'not_found';
export const PERMISSION_MISSING_RULE = 'permission_missing';
export const STATUS_TRANSITION_RULE = 'invalid_status_transition';

/** What only a person can put right. */
export const FLAGGED_WORK_RULES: readonly string[] = [
  'work_not_assigned_to_me',
  'work_canceled_read_only',
  'work_archived_read_only',
  'work_customer_not_found',
  'work_address_not_found',
  'work_task_not_allowed',
  'work_intervention_not_allowed',
  'manual_quantity_required',
  'invalid_quantity',
  'quantity_not_accepted_for_from_segments',
  'price_missing_in_price_list',
  'work_channel_price_list_missing',
  'record_work_nothing_to_record',
  'segment_staff_member_required',
  'status_contradicts_planned_dates',
  'work_media_missing',
  'work_already_invoiced',
  'work_not_completable',
  'work_checklist_incomplete',
  WORK_CLOSE_INCOMPLETE_RULE,
  'work_checklist_closed',
  'work_checklist_duplicate',
  'work_deadline_extension_invalid',
  'work_segment_not_mine',
  'work_line_not_mine',
  'staff_member_segment_overlap',
  'segment_end_before_start',
  'segment_line_not_service',
  'segment_line_not_hourly',
  'line_has_imputed_segments',
  'checklist_value_invalid',
  'checklist_field_not_found',
  'not_a_staff_member',
  'staff_member_inactive',
  STATUS_TRANSITION_RULE,
  'asset_already_out',
  'asset_code_unknown',
  'asset_scan_conflict',
  'rental_already_returned',
  PERMISSION_MISSING_RULE,
];

export type WorkRefusalOutcome =
  /** Set aside until the technician may change works again. */
  | 'park'
  /** The cloud is already as the command wanted it. */
  | 'done'
  /** Only the work's present status can tell. */
  | 'reread'
  | 'flag'
  | 'retry';

/** What a rule means to one kind alone. */
const OF_KIND: Partial<Record<CommandKind, Readonly<Record<string, WorkRefusalOutcome>>>> = {
  removeWorkProduct: { [NOT_FOUND_RULE]: 'done', work_line_not_mine: 'done' },
  deleteWorkSegment: { [NOT_FOUND_RULE]: 'done', work_segment_not_mine: 'done' },
  changeWorkStatus: { [STATUS_TRANSITION_RULE]: 'reread' },
  requestWorkDeadlineExtension: { work_deadline_extension_pending: 'done' },
};

/** A rule that came after this version is tried again until the attempts run out. */
export function workRefusalOutcome(kind: CommandKind, rule: string): WorkRefusalOutcome {
  if (rule === WORK_OVERDUE_BLOCKED_RULE) return 'park';
  const ofKind = OF_KIND[kind]?.[rule];
  if (ofKind) return ofKind;
  return rule === NOT_FOUND_RULE || FLAGGED_WORK_RULES.includes(rule) ? 'flag' : 'retry';
}
