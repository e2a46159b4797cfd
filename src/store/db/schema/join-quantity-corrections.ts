import type { LocalDb } from '../../local-db';

const UNSETTLED = `('pending', 'sending', 'flagged', 'parked')`;

/**
 * A corrected quantity used to be two commands, side by side: one took the old line away, and the next one added the new. From
 * now on the new line's command does both, so that neither half can arrive alone.
 */
export function joinQuantityCorrections(db: LocalDb): void {
  const halves = db.all<{ removalId: string; lineId: string; replaces: string }>(
    `SELECT removal.id AS removalId, line.id AS lineId, removal.variables ->> '$.id' AS replaces
      FROM outbox_command AS removal JOIN outbox_command AS line ON line.occurred_at = removal.occurred_at
        AND line.seq = (SELECT MIN(seq) FROM outbox_command WHERE order_id = removal.order_id AND seq > removal.seq)
      WHERE removal.kind = 'removeWorkProduct' AND removal.state IN ${UNSETTLED} AND json_valid(removal.variables)
        AND line.kind = 'addWorkProduct' AND line.state IN ${UNSETTLED} AND json_valid(line.variables)`,
  );
  for (const { removalId, lineId, replaces } of halves) {
    db.run(
      `UPDATE outbox_command SET variables = json_set(variables, '$.replacesLineId', ?1), (state, rule, last_error) =
          (SELECT CASE state WHEN 'sending' THEN 'pending' ELSE state END, rule, last_error FROM outbox_command WHERE id = ?2)
        WHERE id = ?3`,
      [replaces, removalId, lineId],
    );
    db.run(`UPDATE outbox_command SET state = 'discarded', last_error = ? WHERE id = ?`, [
      `joined: ${lineId}`,
      removalId,
    ]);
  }
}
