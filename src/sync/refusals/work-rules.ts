import { fateOf, type RefusalTable } from '../../domain/commands/refusal-table';

/**
 * What becomes of what somebody did on site, when the cloud refuses it. The office goes on planning, counting and billing
 * while a phone is in a cellar; what was worked there is told all the same.
 */
export const FIELD_WORK_RULES = {
  // Nothing of the work is taken as long as these hold. It leaves by itself once the office has given the work back.
  work_not_assigned_to_me: 'waitForRight',
  work_canceled_read_only: 'waitForRight',
  work_archived_read_only: 'waitForRight',
  /** Until the works that are late are closed. */
  work_overdue_blocked: 'waitForRight',
  permission_missing: 'waitForRight',

  segment_id_taken: 'cameAbout',
  work_line_id_taken: 'cameAbout',
  work_deadline_extension_pending: 'cameAbout',

  // The office has put another line in the place of a service.
  segment_line_not_service: 'sendInAnotherForm',
  segment_line_not_hourly: 'sendInAnotherForm',
  not_found: {
    recordAssetScan: 'sendInAnotherForm',
    answerWorkAssetChecklist: 'sendInAnotherForm',
    addWorkProductAsset: 'sendInAnotherForm',
    deleteWorkSegment: 'cameAbout',
    removeWorkProduct: 'cameAbout',
    updateWorkSegment: 'giveUp',
    others: 'ask',
  },

  // One answer of several, hours that the office has entered too, a step that somebody else has taken.
  checklist_field_not_found: 'sendWhatIsLeft',
  checklist_value_invalid: 'sendWhatIsLeft',
  staff_member_segment_overlap: { addWorkSegment: 'sendWhatIsLeft', others: 'ask' },
  invalid_status_transition: 'sendWhatIsLeft',

  work_already_done: 'giveUp',
  work_line_not_mine: 'giveUp',
  work_segment_not_mine: 'giveUp',
  work_deadline_extension_invalid: 'giveUp',
  asset_scan_conflict: 'giveUp',
  asset_archived: 'giveUp',

  line_has_imputed_segments: 'ask',
  rental_already_returned: 'ask',
  asset_already_out: 'ask',
  not_a_staff_member: 'ask',
  staff_member_inactive: 'ask',
  work_customer_not_found: 'ask',
  work_address_not_found: 'ask',
  work_task_not_allowed: 'ask',
  work_intervention_not_allowed: 'ask',
  manual_quantity_required: 'ask',
  invalid_quantity: 'ask',
  quantity_not_accepted_for_from_segments: 'ask',
  from_segments_requires_hourly_service: 'ask',
  price_missing_in_price_list: 'ask',
  work_channel_price_list_missing: 'ask',
  status_contradicts_planned_dates: 'ask',
  work_media_missing: 'ask',
  work_already_invoiced: 'ask',
  work_not_completable: 'ask',
  work_checklist_incomplete: 'ask',
  work_close_incomplete: 'ask',
  work_checklist_closed: 'ask',
  work_checklist_duplicate: 'ask',
  segment_staff_member_required: 'ask',
  segment_end_before_start: 'ask',
  work_note_body_required: 'ask',
  work_signer_name_required: 'ask',
  asset_code_unknown: 'ask',
  asset_placement_fields_invalid: 'ask',
} as const satisfies RefusalTable<string>;

export type FieldWorkRule = keyof typeof FIELD_WORK_RULES;

/** Whether people only have to be told: sent again, it would be refused for ever. */
export const isGivenUp = (kind: string, rule: string | null): boolean =>
  rule !== null && (rule === 'checklist_field_not_found' || fateOf(FIELD_WORK_RULES, rule, kind) === 'giveUp');

/** What the cloud says of the work as a whole: whatever else was done there would only be refused after it. */
export const WHOLE_WORK_RULES: readonly FieldWorkRule[] = [
  'work_not_assigned_to_me',
  'work_canceled_read_only',
  'work_archived_read_only',
];
