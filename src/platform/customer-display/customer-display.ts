/** The name of the root component that the guests see. */
export const CUSTOMER_DISPLAY_COMPONENT = 'CustomerDisplay';

/** The screen on the guests' side of the till. */
export interface CustomerDisplay {
  /** Shows the component there, in the same process as the till. Does nothing where there is no such screen. */
  start(): void;
}
