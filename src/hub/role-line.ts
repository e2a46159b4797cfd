import type { HubServiceState } from '../links/hub/service/hub-service-state';
import { hhmmFrom } from '../print/texts/describe-job';
import { NOT_HUB_TEXT } from '../print/texts/off-reasons';

/** What the till itself knows; null where nothing prints on this device. */
export interface RoleContext {
  canControl: boolean;
  terminals: readonly { id: string; name: string }[];
}

type Role = Pick<HubServiceState, 'role' | 'hub'>;

const LINKS: Partial<Record<HubServiceState['connectionState'], string>> = {
  connected: 'MQTT connesso',
  connecting: 'MQTT in connessione',
};

export function roleLine(
  state: Role & Pick<HubServiceState, 'connectionState' | 'lastStatusAt'>,
  till: RoleContext | null,
): string {
  const status = state.lastStatusAt === null ? 'stato mai inviato' : `stato alle ${hhmmFrom(state.lastStatusAt)}`;
  return `⏱ ${whoIsHub(state, till)} · ${LINKS[state.connectionState] ?? 'MQTT non connesso'} · ${status}`;
}

function whoIsHub({ role, hub }: Role, till: RoleContext | null): string {
  if (role === 'hub') return 'questo dispositivo È l’hub';
  if (till && !till.canControl) {
    return 'con questo accesso la cassa non fa da hub e non stampa: serve un profilo cassiere o superiore';
  }
  if (hub === null || hub.known === 'self') return 'non so ancora chi è l’hub di questa sede';
  if (hub.known === 'unknown') {
    return hub.reason === 'subscribe_denied'
      ? 'non so chi è l’hub: il broker non mi lascia leggere la presenza'
      : 'non so chi è l’hub di questa sede';
  }
  const terminal = till?.terminals.find(({ id }) => id === hub.terminalId);
  const who = terminal ? `l’hub di questa sede è «${terminal.name}»` : NOT_HUB_TEXT;
  return hub.at === null ? who : `${who}, visto alle ${hhmmFrom(hub.at)}`;
}

/** What the broker won't let this till hear. */
export function deniedTexts({
  commands,
  payments,
  orderTickets,
}: Pick<HubServiceState, 'commands' | 'payments' | 'orderTickets'>): string[] {
  const texts = [];
  if (commands === 'denied' || payments === 'denied') {
    texts.push(
      "Il broker ha negato l'ascolto dei topic dell'hub: questo dispositivo non riceve né comandi né scontrini.",
    );
  }
  if (orderTickets === 'denied') texts.push("Il broker ha negato l'ascolto delle comande di questa cassa.");
  return texts;
}
