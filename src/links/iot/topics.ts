export const hubTopics = (locationId: string) => ({
  presence: `locations/${locationId}/hub/presence`,
  status: `locations/${locationId}/hub/status`,
  commands: `locations/${locationId}/hub/commands`,
  commandResults: `locations/${locationId}/hub/command-results`,
});

const terminalTopic = (name: string) => (locationId: string, terminalId: string) =>
  `locations/${locationId}/terminals/${terminalId}/${name}`;

// The topic of a till's commands is a rule of the trade: see `terminalCommandTopic`.
export const terminalOrderTicketsTopic = terminalTopic('order-tickets');
export const terminalPaymentsTopic = terminalTopic('payments');
export const terminalCardOutcomesTopic = terminalTopic('card-outcomes');
export const terminalCatalogChangesTopic = terminalTopic('catalog-changes');
