import type { CommandKind } from '../../../domain/commands/command-kinds';
import type { FieldsText } from '../../fields-of';
import { graphql, type OperationDocument } from '../../graphql-executor';
import type { DocumentNode } from 'graphql/language';

/** The input is what the gesture stored in the outbox, sent as it stands. */
export interface CommandVariables {
  input: object;
}

/** The mutations that carry queued commands are all called alike: they differ in their kind and in what they answer. */
export const commandsAnswering =
  <Answer>(selection: FieldsText<Answer>, fragments?: readonly DocumentNode[]) =>
  <Kind extends CommandKind>(kind: Kind): OperationDocument<Record<Kind, Answer>, CommandVariables> => {
    const name = kind[0]!.toUpperCase() + kind.slice(1);
    return graphql(`mutation ${name}($input: ${name}Input!) { ${kind}(input: $input) { ${selection} } }`, fragments);
  };
