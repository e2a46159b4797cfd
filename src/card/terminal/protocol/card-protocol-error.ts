type BrokenRule = 'amount_out_of_range' | 'cash_register_id_invalid' | 'terminal_id_invalid';

/** A message that no card terminal could read: whoever asked for it is at fault, and nothing was sent. */
export class CardProtocolError extends Error {
  override readonly name = 'CardProtocolError';
  readonly rule: BrokenRule;

  constructor(rule: BrokenRule) {
    super(`card protocol rule violated: ${rule}`);
    this.rule = rule;
  }
}
