/** Why a form can't be sent. Another one with each attempt, though it may say the same. */
export interface FormProblem {
  /** Said beside the button. */
  text: string;
  /** The name of the `FormPart` that it is about, which comes into view. */
  part?: string;
}
