/** Where something listens on the local network. */
export interface LanPlace {
  address: string;
  port: number;
}

/** A service as DNS-SD knows it. */
export interface LanService {
  /** "_pos-till._tcp". */
  type: string;
  name: string;
}

/** Finds devices on the local network by name. Whatever goes wrong rejects. */
export interface LanDiscovery {
  /** One at a time. */
  publish(service: LanService, port: number): Promise<void>;
  unpublish(): Promise<void>;
  /** Null when nobody has answered to the name within the limit. */
  resolve(service: LanService, limitMs: number): Promise<LanPlace | null>;
  /** Null without a network. */
  localIpv4(): Promise<string | null>;
}
