import { CustomSerialAdapter } from './custom-serial/custom-serial-adapter';
import { CustomAdapter } from './custom/custom-adapter';
import { DitronAdapter } from './ditron/ditron-adapter';
import { WEC_PORT } from './ditron/wire/wec-line';
import { EpsonAdapter } from './epson/epson-adapter';
import type { DigitalCopySchedule, FiscalMake } from './fiscal-make';
import type { FiscalVendor } from './printer-config';

const ON_EVERY_MAKE = { health: true, info: true, configure: true, digitalCopy: true, settings: true };
const ONLY_ON_EPSON = { restart: false, zReport: false, ereceiptOutcomes: false };

const GROSS = 'lordo, resi e annulli non sottratti';

export const DIGITAL_COPY_SCHEDULE: DigitalCopySchedule = {
  firstDelayMs: 2000,
  retryDelaysMs: [2000, 4000, 8000, 16_000, 30_000, 60_000, 120_000, 300_000],
};

export const MAKES: Record<FiscalVendor, FiscalMake> = {
  epson: {
    name: 'Epson',
    drivers: { network: () => new EpsonAdapter(), internal: null },
    port: 80,
    capabilities: { ...ON_EVERY_MAKE, restart: true, zReport: true, ereceiptOutcomes: true },
    infoNotes: { dailyTotalCents: GROSS, grandTotalCents: 'esclusa la giornata in corso' },
    digitalCopies: DIGITAL_COPY_SCHEDULE,
    keepsCopiesToSend: true,
    closedByTill: true,
    tellsFateOfRefused: false,
    provesEarlierVoid: true,
    rechecksAfterSilence: true,
  },
  custom: {
    name: 'Custom',
    drivers: {
      network: () => new CustomAdapter(),
      internal: ({ createSerialLink }) => new CustomSerialAdapter(createSerialLink()),
    },
    port: 80,
    capabilities: { ...ON_EVERY_MAKE, ...ONLY_ON_EPSON },
    infoNotes: { dailyTotalCents: GROSS, dailyDocumentCount: 'solo scontrini' },
    digitalCopies: DIGITAL_COPY_SCHEDULE,
    keepsCopiesToSend: false,
    closedByTill: false,
    tellsFateOfRefused: false,
    provesEarlierVoid: false,
    rechecksAfterSilence: true,
  },
  ditron: {
    name: 'Ditron',
    drivers: { network: ({ db }) => new DitronAdapter(db), internal: null },
    port: WEC_PORT,
    capabilities: { ...ON_EVERY_MAKE, ...ONLY_ON_EPSON },
    infoNotes: {},
    // It draws each document in its own time.
    digitalCopies: { firstDelayMs: 10_000, retryDelaysMs: [30_000, 120_000] },
    keepsCopiesToSend: false,
    closedByTill: false,
    tellsFateOfRefused: true,
    provesEarlierVoid: false,
    rechecksAfterSilence: false,
  },
};
