import { getIpAddressAsync } from 'expo-network';
import Zeroconf, { type Service } from 'react-native-zeroconf';
import type { LanDiscovery, LanPlace, LanService } from './discovery';

const DOMAIN = 'local.';
const IPV4 = /^\d+\.\d+\.\d+\.\d+$/;
/** Android withdraws only what it has said to be published. */
const PUBLISHED_WITHIN_MS = 3000;

const zeroconf = new Zeroconf();
zeroconf.on('error', () => {
  // Whoever is looked for isn't found, and that says it.
});

let published: string | null = null;
/** Android scans for everybody at once: a new scan ends the one before. */
let looking = 0;

export const lanDiscovery: LanDiscovery = {
  async publish(service, port) {
    const isPublished = nextFrom('published', PUBLISHED_WITHIN_MS, () => true);
    zeroconf.publishService(...typeOf(service), DOMAIN, service.name, port);
    published = service.name;
    await isPublished;
  },

  async unpublish() {
    if (published === null) return;
    zeroconf.unpublishService(published);
    published = null;
  },

  async resolve(service, limitMs) {
    const found = nextFrom('resolved', limitMs, ({ name, port, addresses = [] }): LanPlace | null => {
      const address = addresses.find((one) => IPV4.test(one));
      return name === service.name && address !== undefined ? { address, port } : null;
    });
    looking += 1;
    try {
      zeroconf.scan(...typeOf(service), DOMAIN);
      return await found;
    } finally {
      looking -= 1;
      if (looking === 0) zeroconf.stop();
    }
  },

  async localIpv4() {
    const address = await getIpAddressAsync();
    return IPV4.test(address) && address !== '0.0.0.0' ? address : null;
  },
};

/** "_pos-till._tcp" as Android asks for it. */
function typeOf({ type }: LanService): [type: string, protocol: string] {
  const [name = '', protocol = ''] = type.split('.');
  return [name.slice(1), protocol.slice(1)];
}

/** The first service told of that `pick` takes; null when there is none in time. */
function nextFrom<Picked>(
  event: 'resolved' | 'published',
  limitMs: number,
  pick: (service: Service) => Picked | null,
): Promise<Picked | null> {
  return new Promise((resolve) => {
    const end = (picked: Picked | null) => {
      clearTimeout(limit);
      zeroconf.off(event, hear);
      resolve(picked);
    };
    const hear = (service: Service) => {
      const picked = pick(service);
      if (picked !== null) end(picked);
    };
    const limit = setTimeout(end, limitMs, null);
    zeroconf.on(event, hear);
  });
}
