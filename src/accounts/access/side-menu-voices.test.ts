import { describe, expect, it } from 'vitest';
import { MENU_VOICES, menuAppsOf, noTillHasVoices, visibleMenuVoices } from './side-menu-voices';

const all = () => true;
const only =
  (...keys: string[]) =>
  (key: string) =>
    keys.includes(key);
const TILL = { works: true, checklists: true, handheld: false, callerId: true, tillSession: true };

const labels = (now: Partial<typeof TILL>, can: (key: string) => boolean) =>
  visibleMenuVoices(MENU_VOICES, { apps: menuAppsOf({ ...TILL, ...now }), can }).map((section) => [
    section.title,
    ...section.voices.map((voice) => voice.label),
  ]);

describe('the side menu', () => {
  it.each([
    [
      'a till in service',
      {},
      all,
      [
        [null, 'Home'],
        ['Servizio', 'Sala', 'Banco', 'Asporto', 'Domicilio', 'Ordini', 'Chiamate', 'Vendi gift card'],
        ['Gestione', 'Clienti', 'Documenti', 'Interventi', 'Checklist'],
        ['Fine giornata', 'Chiusura cassa', 'Stampanti e hub'],
        [null, 'Cambia cassa o sede'],
      ],
    ],
    [
      'a handheld without caller identification',
      { handheld: true, callerId: false },
      all,
      [
        [null, 'Home'],
        ['Servizio', 'Sala', 'Banco', 'Asporto', 'Domicilio', 'Ordini'],
        ['Gestione', 'Clienti', 'Documenti', 'Interventi', 'Checklist'],
        [null, 'Cambia cassa o sede'],
      ],
    ],
    [
      'outside a till session',
      { tillSession: false, works: false },
      all,
      [
        [null, 'Home'],
        ['Gestione', 'Clienti', 'Documenti', 'Checklist'],
        [null, 'Cambia cassa o sede'],
      ],
    ],
    ['the hub door without the right to command it', {}, only('till.hub'), [[null, 'Home']]],
    [
      'one of two work rights',
      {},
      only('work.read'),
      [
        [null, 'Home'],
        ['Gestione', 'Interventi'],
      ],
    ],
  ])('shows what fits %s', (_, now, can, expected) => {
    expect(labels(now, can)).toEqual(expected);
  });

  it('has nothing to offer without a till when only the way out would show', () => {
    expect(noTillHasVoices({ works: false, checklists: false }, only('device.read', 'work.read'))).toBe(false);
    for (const right of ['work.read', 'workSelf.read', 'tasks.read', 'tasks.self']) {
      expect(noTillHasVoices({ works: true, checklists: false }, only(right))).toBe(true);
    }
  });
});
