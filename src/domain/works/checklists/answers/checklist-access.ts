interface ChecklistAccessRequest {
  /** The work's. */
  status: string;
  canAnswer: boolean;
  office: boolean;
}

export interface ChecklistAccess {
  editable: boolean;
  /** They could answer, had the work not been closed. */
  closedNotice: boolean;
}

/** Once a work is done only the office still corrects its answers. */
export function checklistAccess({ status, canAnswer, office }: ChecklistAccessRequest): ChecklistAccess {
  const closed = status === 'done' && !office;
  return { editable: canAnswer && status !== 'canceled' && !closed, closedNotice: canAnswer && closed };
}
