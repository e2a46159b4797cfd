import { env } from '../../accounts/session/env';
import { counted } from '../../domain/counted';
import { joined } from '../../domain/joined';
import { atTime } from '../../domain/time/clock-time';
import { MINUTE_MS } from '../../domain/time/time-zone';
import { hhmm } from '../../print/texts/describe-job';
import type { HubJob, MissingDigitalCopy, NotRecorded, RtSettingAlert } from './hub-alert-facts';

export const CLOCK_SKEW_ALERT_MS = 2 * MINUTE_MS;

const WARNING = '⚠️ ';
/** For a place that shows by itself that something is wrong. */
export const withoutWarning = (text: string): string => text.replace(/^⚠️\s*/, '');

const ADMIN_SITE = env.adminUrl.replace(/^\w+:\/\//, '');

const quoted = (names: readonly string[]) => names.map((name) => `«${name}»`).join(', ');
const namesOf = (alerts: readonly RtSettingAlert[]) => alerts.map(({ printerName }) => printerName);

export function clockSkewText(skewMs: number | null): string | null {
  if (skewMs === null || Math.abs(skewMs) <= CLOCK_SKEW_ALERT_MS) return null;
  const minutes = Math.round(Math.abs(skewMs) / MINUTE_MS);
  const way = skewMs > 0 ? 'avanti' : 'indietro';
  return `${WARNING}L’orologio della cassa è sbagliato di ${minutes} minuti (${way}): correggi data e ora del dispositivo`;
}

export const decisionsWaitingText = (count: number) =>
  `${WARNING}${counted(count, 'scontrino aspetta', 'scontrini aspettano')} una decisione: Hub › Documenti`;

export const closureDueText = ({ name, closureDueAt }: { name: string; closureDueAt: string }) =>
  `${WARNING}«${name}» ha ancora aperta la giornata di ieri, e ${atTime(closureDueAt)} smette di stampare: fai la chiusura fiscale prima del servizio`;

export const fiscalUnreachableAlertText = (waiting: number) =>
  `${WARNING}Nessuna RT risponde — ${counted(
    waiting,
    'documento fiscale in attesa: parte da solo',
    'documenti fiscali in attesa: partono da soli',
  )} appena una RT torna raggiungibile.`;

export const rtUnconfirmedText = (names: readonly string[]) =>
  `${WARNING}${quoted(names)}: certificato nuovo. Conferma che è la vostra stampante, e gli scontrini partono`;

export const rtUnreachableText = (names: readonly string[]) =>
  names.length === 1
    ? `${WARNING}${quoted(names)} non risponde: controlla che sia accesa e collegata alla rete`
    : `${WARNING}${names.length} RT non rispondono (${quoted(names)}): controlla che siano accese e collegate alla rete`;

export function rtUnreachableWaitingText(names: readonly string[], waiting: number): string {
  const who = joined(' e ', names.slice(0, -1).join(', '), ...names.slice(-1));
  const state = names.length === 1 ? 'non raggiungibile' : 'non raggiungibili';
  return `${WARNING}${who} ${state} · ${counted(waiting, 'documento', 'documenti')} in attesa`;
}

export const notRecordedRefusedText = (refused: readonly NotRecorded[]) =>
  `${WARNING}${counted(
    refused.length,
    'documento fiscale non risalirà',
    'documenti fiscali non risaliranno',
  )} a Brimel — ${refused[0]?.refusal ?? ''}`;

export const notRecordedPendingText = (count: number) =>
  count === 1
    ? '1 documento fiscale non è ancora registrato su Brimel: risale appena la cassa torna in linea.'
    : `${count} documenti fiscali non sono ancora registrati su Brimel: risalgono appena la cassa torna in linea.`;

export const reportsAwaitingUserText = (count: number) =>
  `${WARNING}${
    count === 1
      ? '1 resoconto fiscale aspetta un cassiere: riparte'
      : `${count} resoconti fiscali aspettano un cassiere: ripartono`
  } al primo accesso di un utente abilitato.`;

export function windowText(minutes: number): string {
  if (minutes === 60) return 'un’ora';
  return minutes % 60 === 0 ? `${minutes / 60} ore` : `${minutes} minuti`;
}

export const tooOldText = (jobs: readonly HubJob[], windowMinutes: number) =>
  `${WARNING}${counted(
    jobs.length,
    'documento non stampato perché più vecchio',
    'documenti non stampati perché più vecchi',
  )} di ${windowText(windowMinutes)}${oldestText(jobs)}`;

export const notFiscalHubText = (jobs: readonly HubJob[]) =>
  `${WARNING}${counted(jobs.length, 'documento non stampato', 'documenti non stampati')} qui: questa cassa non è ` +
  `l’hub fiscale — su ${ADMIN_SITE}, sede, scegli quale cassa lo è${oldestText(jobs)}`;

function oldestText(jobs: readonly HubJob[]): string {
  const [oldest] = jobs.map(({ jobAt }) => jobAt).sort();
  if (oldest === undefined) return '';
  return ` · ${jobs.length === 1 ? 'delle' : 'il più vecchio delle'} ${hhmm(oldest)}`;
}

export function digitalCopyMissingText(failures: readonly MissingDigitalCopy[]): string {
  const [failure] = failures;
  if (!failure || failures.length > 1) {
    return `${WARNING}Copia digitale non recuperata per ${failures.length} documenti nelle ultime 24 ore: quei clienti non hanno né la carta né la copia.`;
  }
  const { kind, fiscalNumber, failedAt, reason } = failure;
  const document = kind === 'void' ? 'l’annullo' : 'lo scontrino';
  const number = fiscalNumber === null ? '' : ` n. ${fiscalNumber}`;
  return `${WARNING}Copia digitale non recuperata per ${document}${number} delle ${hhmm(failedAt)} (${reason}): il cliente non ha né la carta né la copia.`;
}

/** The digital receipt of one printer is told with its detail, that of several with their names. */
const aboutRts =
  (one: (alert: RtSettingAlert, detail: string) => string, several: (rts: string) => string) =>
  (alerts: readonly RtSettingAlert[]): string =>
    alerts.length === 1
      ? one(alerts[0]!, alerts[0]!.detail ?? '')
      : several(`${alerts.length} RT (${quoted(namesOf(alerts))})`);

export const rtSettingReappliedText = aboutRts(
  ({ printerName, at }) => `Scontrino digitale riacceso su «${printerName}» alle ${hhmm(at)}: la RT non l’aveva più.`,
  (rts) => `Scontrino digitale riacceso su ${rts}: non l’avevano più.`,
);

export const rtSettingRefusedText = aboutRts(
  ({ printerName }, detail) =>
    `${WARNING}Scontrino digitale spento su «${printerName}» e la RT non accetta di riaccenderlo: ${detail}`,
  (rts) => `${WARNING}Scontrino digitale spento su ${rts}, e non riacceso.`,
);

export const rtSettingNotAppliedText = aboutRts(
  ({ printerName }, detail) =>
    `${WARNING}Scontrino digitale: «${printerName}» non ha accettato il cambio fatto in Dispositivi (${detail}): la cassa riprova fra qualche minuto.`,
  (rts) =>
    `${WARNING}Scontrino digitale: ${rts} non hanno accettato il cambio fatto in Dispositivi: la cassa riprova fra qualche minuto.`,
);

export const rtSettingUnreadText = aboutRts(
  ({ printerName }, detail) =>
    `${WARNING}Scontrino digitale non verificato su «${printerName}» (${detail}): la cassa ne raccoglie comunque le copie e riprova a leggerlo fra qualche minuto.`,
  (rts) =>
    `${WARNING}Scontrino digitale non verificato su ${rts}: la cassa ne raccoglie comunque le copie e riprova a leggerlo fra qualche minuto.`,
);

export const rtSettingKeptText = (alerts: readonly RtSettingAlert[]) =>
  `${WARNING}Scontrino digitale acceso sulla RT ${quoted(namesOf(alerts))} ma spento in Brimel: la cassa non la rimette su carta da sola e intanto ne raccoglie le copie. Si decide da Dispositivi, sull’amministrazione (${ADMIN_SITE}).`;
