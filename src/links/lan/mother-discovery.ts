import type { LanDiscovery, LanPlace } from '../../platform/discovery/discovery';

const LAN_SERVICE_TYPE = '_pos-till._tcp';

const motherServiceName = (terminalId: string) => `cassa-${terminalId}`;
const serviceOf = (terminalId: string) => ({ type: LAN_SERVICE_TYPE, name: motherServiceName(terminalId) });

/** Tills find each other by their ids. Many networks can't do this, so none of it ever fails. */
export interface MotherDiscovery {
  publishMother(terminalId: string, port: number): Promise<void>;
  unpublishMother(): Promise<void>;
  resolveMother(terminalId: string, limitMs: number): Promise<LanPlace | null>;
  localIpv4(): Promise<string | null>;
}

export const motherDiscoveryOver = (lan: LanDiscovery): MotherDiscovery => ({
  publishMother: (terminalId, port) => orElse(undefined, lan.publish(serviceOf(terminalId), port)),
  unpublishMother: () => orElse(undefined, lan.unpublish()),
  resolveMother: (terminalId, limitMs) => orElse(null, lan.resolve(serviceOf(terminalId), limitMs)),
  localIpv4: () => orElse(null, lan.localIpv4()),
});

const orElse = <Answer>(otherwise: Answer, asked: Promise<Answer>): Promise<Answer> => asked.catch(() => otherwise);
