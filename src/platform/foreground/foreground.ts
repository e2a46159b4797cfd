/** Whether somebody has the till in front of them. */
export interface Foreground {
  isActive(): boolean;
  /** Answers how to stop listening. */
  onChange(listener: (active: boolean) => void): () => void;
}
