import type { Phone } from './phone';

/** Where somebody plays the people who call. */
export const PHONES_PAGE = '/telefoni';

const CALLERS = [
  { label: 'Giulia Parodi', number: '+39 347 123 4501', name: '' },
  { label: 'Andrea Bruzzone', number: '3471234504', name: '' },
  { label: 'Uno sconosciuto', number: '0105559999', name: 'Fornitore pesce' },
  { label: 'Numero nascosto', number: '', name: '' },
];

export function drawPhone({ name, state, isLinked }: Phone, index: number): string {
  const form = (fields: string, label: string) =>
    `<form action="${PHONES_PAGE}"><input type="hidden" name="phone" value="${index}">${fields}<button>${label}</button></form>`;
  const hidden = (field: string, value: string) => `<input type="hidden" name="${field}" value="${value}">`;
  return `<h2>${name}</h2>
  <p>${isLinked() ? 'Collegato alla cassa' : 'Non collegato: abbinalo in «Chiamate»'}, ${state()}.</p>
  <p>${CALLERS.map((caller) => form(hidden('number', caller.number) + hidden('name', caller.name), caller.label)).join('\n')}</p>
  <p>${form('<input name="number" type="tel" placeholder="Un altro numero">', 'Fai squillare')}</p>
  <p>${form(hidden('answer', ''), 'Rispondi')} ${form('', 'Riaggancia')}</p>`;
}
