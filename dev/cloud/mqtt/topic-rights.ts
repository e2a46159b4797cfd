import type { BrokerTill } from './broker-token';

const TOLD = ['order-tickets', 'payments', 'card-outcomes', 'catalog-changes', 'commands'];
const ANSWERED = ['order-tickets/ack/', 'payments/ack/', 'commands/ack/'];
const SAID_BY_HUB = ['presence', 'status', 'command-results'];

const hubTopic = ({ locationId }: BrokerTill, name: string) => `locations/${locationId}/hub/${name}`;
const ownTopic = ({ locationId, terminalId }: BrokerTill, name: string) =>
  `locations/${locationId}/terminals/${terminalId}/${name}`;
const isHub = ({ roles }: BrokerTill) => roles.includes('hub');

export const mayHear = (till: BrokerTill, topic: string): boolean =>
  topic === hubTopic(till, 'presence') ||
  (isHub(till) && topic === hubTopic(till, 'commands')) ||
  TOLD.some((name) => topic === ownTopic(till, name));

export const maySay = (till: BrokerTill, topic: string): boolean =>
  (isHub(till) && SAID_BY_HUB.some((name) => topic === hubTopic(till, name))) ||
  ANSWERED.some((name) => topic.startsWith(ownTopic(till, name)));
