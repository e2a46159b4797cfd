import { expect, it } from 'vitest';
import { NOT_MOUNTED, type HubServiceState } from '../links/hub/service/hub-service-state';
import { hubCommandReason } from './command-reason';
import { deleteCompletedBodyText } from './maintenance/completed-jobs-text';
import { deniedTexts, roleLine, type RoleContext } from './role-line';
import { commandOutcomeText } from './use-hub-actions';

const TILL: RoleContext = { canControl: true, terminals: [{ id: 'bar', name: 'Bar' }] };
const at = Date.parse('2026-03-07T09:05+01:00');
const seen = { known: 'other', connected: true, at } as const;

it.each<[Partial<HubServiceState>, RoleContext | null, string]>([
  [{ role: 'hub', lastStatusAt: at }, TILL, 'questo dispositivo È l’hub · MQTT connesso · stato alle 09:05'],
  [{}, TILL, 'non so ancora chi è l’hub di questa sede · MQTT connesso · stato mai inviato'],
  [{}, { ...TILL, canControl: false }, 'con questo accesso la cassa non fa da hub'],
  [{ hub: { known: 'unknown', reason: 'subscribe_denied' } }, TILL, 'il broker non mi lascia leggere la presenza'],
  [{ hub: { ...seen, terminalId: 'bar' } }, TILL, 'l’hub di questa sede è «Bar», visto alle 09:05'],
  [{ hub: { ...seen, terminalId: 'gone', at: null } }, TILL, 'l’hub di questa sede è un altro dispositivo · '],
  [{ hub: { ...seen, terminalId: 'bar' } }, null, 'l’hub di questa sede è un altro dispositivo, visto'],
])('says who the hub is: %j', (state, till, told) => {
  expect(roleLine({ ...NOT_MOUNTED, connectionState: 'connected', ...state }, till)).toContain(told);
});

it('says what the broker keeps from this till', () => {
  expect(deniedTexts({ ...NOT_MOUNTED, payments: 'denied', commands: 'denied', orderTickets: 'denied' })).toHaveLength(
    2,
  );
  expect(deniedTexts({ ...NOT_MOUNTED, payments: 'failed' })).toEqual([]);
});

it('says how a command ended, and who may give one', () => {
  expect(commandOutcomeText({ ok: true, detail: { requeued: 3, notFiscalHub: 2 } })).toBe(
    '3 comande rimesse in coda · gli scontrini si riemettono dall’hub fiscale',
  );
  expect(commandOutcomeText({ ok: true, detail: { paused: true } })).toBe('richiesto');
  expect(commandOutcomeText({ ok: false })).toBe('rifiutato');
  expect(hubCommandReason({ busy: true, isHub: false })).toMatch(/un altro dispositivo/);
  expect(hubCommandReason({ busy: true, isHub: true })).toBe('un comando è in corso');
});

it.each([
  [0, 0, 'Nessuna comanda da togliere.'],
  [1, 2, 'Toglie 1 comanda o copia già stampata. Restano 2 scontrini e annulli: si cancellano da soli'],
  [3, 1, 'Toglie 3 comande e copie già stampate. Resta 1 scontrino o annullo: si cancellano da soli'],
])('says what goes of %i sheets and %i fiscal documents', (deletable, kept, told) => {
  expect(deleteCompletedBodyText(deletable, kept)).toContain(told);
});
