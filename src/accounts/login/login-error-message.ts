import { DISK_TEXT } from '../../store/db/disk-error';
import { errorName } from '../session/auth-client';

export const LOGIN_FIELDS_MISSING = 'Inserisci email e password.';
export const LOGIN_BAD_CREDENTIALS = 'Email o password non corrette. Controlla e riprova.';
const TOO_MANY_ATTEMPTS = 'Troppi tentativi. Aspetta qualche minuto e riprova.';
const UNREACHABLE = 'Non riesco a collegarmi. Controlla la rete e riprova.';

const SENTENCES = new Map([
  ['NotAuthorizedException', LOGIN_BAD_CREDENTIALS],
  ['UserNotFoundException', LOGIN_BAD_CREDENTIALS],
  ['UserNotConfirmedException', 'Questo account non è ancora confermato. Controlla la tua email.'],
  ['PasswordResetRequiredException', 'Serve reimpostare la password: fallo dal pannello Brimel.'],
  ['TillAccountNotAllowed', 'Il tuo ruolo non può aggiungere il tuo account a questa cassa: chiedi all’admin.'],
  ['TooManyRequestsException', TOO_MANY_ATTEMPTS],
  ['LimitExceededException', TOO_MANY_ATTEMPTS],
  ['TooManyFailedAttemptsException', TOO_MANY_ATTEMPTS],
  ['DiskError', DISK_TEXT],
  ['TimeoutError', UNREACHABLE],
  ['NetworkError', UNREACHABLE],
  ['NetworkingError', UNREACHABLE],
  ['TypeError', UNREACHABLE],
]);

export const loginErrorMessage = (error: unknown): string =>
  SENTENCES.get(errorName(error)) ?? 'Accesso non riuscito. Riprova.';
