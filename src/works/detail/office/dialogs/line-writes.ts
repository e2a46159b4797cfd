import { serverAnswered } from '../../../../api/graphql-executor';
import type { RemoteLine } from '../../../../api/operations/works/works';
import type { WorkMutations } from '../../../data/online/work-mutations';
import { NOT_FOUND_RULE, workRuleOf } from '../../../data/send/work-rule-of';
import type { NewLine } from './line-change';

const OLD_LINE_STAYS = 'La nuova quantità è salvata, ma la riga vecchia non si è tolta: toglila a mano.';

const isAlike = (one: NewLine, other: Pick<RemoteLine, 'productId' | 'quantity' | 'quantityMode'> | NewLine) =>
  one.productId === other.productId &&
  one.quantityMode === other.quantityMode &&
  Number(one.quantity ?? 0) === Number(other.quantity ?? 0);

/** What one window does to the lines of a work, of which it found the `known` ones. */
export function lineWrites(
  { linesNow, addWorkProduct, removeWorkProduct }: WorkMutations,
  workId: string,
  known: readonly Pick<RemoteLine, 'id'>[],
) {
  /** What was added without an answer: it may be there. */
  const lost: NewLine[] = [];

  /** Whoever has typed something else since means that one line. The same one goes again as the same command. */
  async function takeBackLost(line: NewLine): Promise<void> {
    const others = lost.filter((tried) => !isAlike(tried, line));
    if (others.length === 0) return;
    for (const now of await linesNow(workId)) {
      const isMine = !known.some(({ id }) => id === now.id) && others.some((tried) => isAlike(tried, now));
      if (isMine) await removeWorkProduct(now.id);
    }
  }

  async function add(line: NewLine): Promise<void> {
    await takeBackLost(line);
    try {
      await addWorkProduct({ workId, ...line });
    } catch (error) {
      if (!serverAnswered(error)) lost.push(line);
      throw error;
    }
  }

  return {
    add,
    /** Answers what is still to be done by hand. */
    async replace(old: Pick<RemoteLine, 'id'>, line: NewLine): Promise<string | undefined> {
      await add(line);
      return removeWorkProduct(old.id).then(
        () => undefined,
        (error: unknown) => (workRuleOf(error) === NOT_FOUND_RULE ? undefined : OLD_LINE_STAYS),
      );
    },
  };
}
