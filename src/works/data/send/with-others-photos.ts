import type { GraphqlCallOptions } from '../../../api/graphql-executor';
import { PosFieldWorkPhotosDocument } from '../../../api/operations/works/field-works';
import type { JsonObject } from '../../../domain/json';
import type { CommandSender } from '../../../sync/send/command-sender';
import { withoutCommandId } from './without-command-id';

interface Answers {
  workId: string;
  answers: readonly { fieldId: string; value: unknown }[];
}

/**
 * Photos of a whole work are only ever added to, and a colleague may have added theirs since this phone last read them.
 * The cloud keeps a list as it was sent, so theirs have to be in it.
 */
export async function withOthersPhotos(
  sender: CommandSender,
  variables: JsonObject,
  options: GraphqlCallOptions,
): Promise<JsonObject> {
  const { workId, answers } = variables.input as unknown as Answers;
  if (!answers.some(({ value }) => Array.isArray(value))) return variables;
  const asked = { locationId: variables.locationId as string, id: workId };
  const { work } = await sender.execute(PosFieldWorkPhotosDocument, asked, withoutCommandId(options));
  const photos = new Map(
    (work?.checklists ?? [])
      .flatMap(({ checklist }) => checklist.fields)
      .filter(({ kind }) => kind === 'PHOTO')
      .map(({ fieldId, answer }) => [fieldId, answer?.value]),
  );
  const merged = answers.map((given) => {
    const theirs = photos.get(given.fieldId);
    if (!Array.isArray(theirs) || !Array.isArray(given.value)) return given;
    return { ...given, value: [...new Set([...theirs, ...given.value])] };
  });
  return { ...variables, input: { workId, answers: merged } };
}
