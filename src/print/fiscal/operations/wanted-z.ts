/** The Z that somebody asks for. */
export interface WantedZ {
  /** Of the day that is to be closed: once the printer has more, somebody else has closed it. */
  closuresBefore?: number;
  /** The cloud will hear of it. */
  onRecorded?(): void;
}
