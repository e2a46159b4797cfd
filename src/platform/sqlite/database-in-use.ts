/** The browser lets one tab at a time keep the till's data; the message is for whoever opened the second. */
export class DatabaseInUseError extends Error {
  override readonly name = 'DatabaseInUseError';

  constructor() {
    super(
      "La cassa è già aperta in un'altra scheda di questo browser: continua in quella, oppure chiudila e ricarica questa.",
    );
  }
}
