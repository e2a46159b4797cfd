/** The cloud would refuse the gesture, and everything behind it would wait. */
export class RefusedGestureError extends Error {
  override readonly name = 'RefusedGestureError';
  /** As the cloud names it, where it knows the rule too. */
  readonly rule: string;

  constructor(rule: string, message: string) {
    super(message);
    this.rule = rule;
  }
}
