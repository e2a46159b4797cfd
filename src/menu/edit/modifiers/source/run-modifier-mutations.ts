import type { OperationDocument } from '../../../../api/graphql-executor';
import {
  PosAttachModifierGroupDocument,
  PosCreateModifierGroupDocument,
  PosCreateModifierOptionDocument,
  PosDeleteModifierGroupDocument,
  PosDeleteModifierOptionDocument,
  PosDetachModifierGroupDocument,
  PosSetModifierGroupExcludedDocument,
  PosUpdateModifierGroupDocument,
  PosUpdateModifierOptionDocument,
} from '../../../../api/operations/menu/menu-edit-modifiers';
import { newId } from '../../../../platform/random/new-id';
import { editGraphql } from '../../access/edit-signer';
import { editFailureText } from '../../rules/edit-failure-text';
import type { ModifierStep } from '../draft/diff-modifier-group';

/** A save that stopped: the steps before the failed one are done. */
export class PartialSaveError extends Error {
  override readonly name = 'PartialSaveError';
  readonly applied: number;
  /** The group that this save has created. */
  readonly createdId: string | null;

  constructor(cause: unknown, applied: number, createdId: string | null) {
    super(editFailureText(cause) || 'Modifica non riuscita', { cause });
    this.applied = applied;
    this.createdId = createdId;
  }
}

/** Under which id a change goes out: the cloud does it once for each. */
export type CommandIdOf = (change: string) => string;

/** Each step waits for the answer to the one before. */
export async function runModifierMutations(
  locationId: string,
  steps: readonly ModifierStep[],
  commandIdOf: CommandIdOf = newId,
): Promise<void> {
  let createdId: string | null = null;
  for (const [applied, step] of steps.entries()) {
    try {
      const id = await sendStep(step, { locationId, createdId, commandIdOf });
      if (step.op === 'createGroup') createdId = id;
    } catch (error) {
      throw new PartialSaveError(error, applied, createdId);
    }
  }
}

interface Run {
  locationId: string;
  createdId: string | null;
  commandIdOf: CommandIdOf;
}

async function sendStep(step: ModifierStep, { locationId, createdId, commandIdOf }: Run): Promise<string> {
  const idOf = (given: string | null) => {
    const id = given ?? createdId;
    if (id === null) throw new Error('Gruppo non ancora creato');
    return id;
  };
  async function send<Input extends object>(
    document: OperationDocument<Record<string, { id: string }>, { input: Input & { locationId: string } }>,
    fields: Input,
  ): Promise<string> {
    const input = { locationId, ...fields };
    const answer = await editGraphql(document, { input }, commandIdOf(JSON.stringify([step.op, input])));
    return Object.values(answer)[0]!.id;
  }
  switch (step.op) {
    case 'createGroup': {
      const { op: _op, ...group } = step;
      return send(PosCreateModifierGroupDocument, group);
    }
    case 'updateGroup': {
      const { op: _op, id, ...changes } = step;
      return send(PosUpdateModifierGroupDocument, { id: idOf(id), ...changes });
    }
    case 'createOption': {
      const { groupId, productId, role, sortOrder } = step;
      const option = { modifierGroupId: idOf(groupId), productId, sortOrder, ...(role && { role }) };
      return send(PosCreateModifierOptionDocument, option);
    }
    case 'updateOption':
      return send(PosUpdateModifierOptionDocument, { id: step.id, role: step.role });
    case 'deleteOption':
      return send(PosDeleteModifierOptionDocument, { id: step.id });
    case 'attach':
    case 'detach': {
      const { op, groupId, scope, targetId } = step;
      const document = op === 'attach' ? PosAttachModifierGroupDocument : PosDetachModifierGroupDocument;
      return send(document, { modifierGroupId: idOf(groupId), scope, targetId });
    }
    case 'setExcluded': {
      const { groupId, productId, excluded } = step;
      return send(PosSetModifierGroupExcludedDocument, { modifierGroupId: idOf(groupId), productId, excluded });
    }
  }
}

export async function deleteModifierGroup(locationId: string, id: string, commandId?: string): Promise<void> {
  await editGraphql(PosDeleteModifierGroupDocument, { input: { id, locationId } }, commandId);
}
