import { serverAnswered } from '../../../api/graphql-executor';
import { newId } from '../../../platform/random/new-id';

/**
 * Something new on the menu, made once however often somebody presses the button: while its answer is missing the same call
 * goes out again, and once it exists it is only changed.
 */
export class Creation {
  private first: { said: string; send(): Promise<string>; id?: string } | null = null;

  async make(
    input: object,
    create: (commandId: string) => Promise<string>,
    edit: (id: string) => Promise<unknown>,
  ): Promise<string> {
    const said = JSON.stringify(input);
    const commandId = newId();
    const first = (this.first ??= { said, send: () => create(commandId) });
    first.id ??= await first.send().catch((error: unknown) => {
      if (serverAnswered(error)) this.first = null;
      throw error;
    });
    if (first.said !== said) {
      await edit(first.id);
      first.said = said;
    }
    return first.id;
  }
}
