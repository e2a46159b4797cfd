/** The MQTT topic on which a till is told to do something. */
export function terminalCommandTopic(locationId: string, terminalId: string): string {
  return `locations/${locationId}/terminals/${terminalId}/commands`;
}

/** Where the till answers one such command. */
export function terminalCommandAckTopic(locationId: string, terminalId: string, commandId: string): string {
  return `${terminalCommandTopic(locationId, terminalId)}/ack/${commandId}`;
}
