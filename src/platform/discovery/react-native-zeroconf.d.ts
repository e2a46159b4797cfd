/** The package comes without types: these are the calls that the till makes. */
declare module 'react-native-zeroconf' {
  export interface Service {
    name: string;
    port: number;
    addresses?: string[];
  }

  export default class Zeroconf {
    on(event: 'resolved' | 'published', listener: (service: Service) => void): void;
    on(event: 'error', listener: (error: Error) => void): void;
    off(event: 'resolved' | 'published', listener: (service: Service) => void): void;
    scan(type: string, protocol: string, domain: string): void;
    stop(): void;
    publishService(type: string, protocol: string, domain: string, name: string, port: number): void;
    unpublishService(name: string): void;
  }
}
