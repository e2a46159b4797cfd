import { choice, number, optional, photo, text, yesNo, type ChecklistModel } from './checklist-model';

export const PORTABLE_TOILET_SERVICE: ChecklistModel = {
  name: 'Svuotamento e pulizia',
  fields: [
    yesNo('Svuotato?', 'Svuotamento eseguito.', 'Svuotamento non eseguito.'),
    yesNo('Pulito e igienizzato?', 'Pulizia e igienizzazione eseguite.'),
    yesNo('Carta e sapone ricaricati?', 'Carta e sapone ricaricati.'),
    yesNo('Danni?', 'Rilevati danni, vedi foto.'),
    photo(),
  ],
};

export const WASTE_CONTAINER_SWAP: ChecklistModel = {
  name: 'Cambio pieno con vuoto',
  fields: [
    yesNo('Lasciato un contenitore vuoto?', 'Lasciato un contenitore vuoto.', 'Nessun contenitore vuoto lasciato.'),
    choice('Quanto era pieno?', {
      'Meno di metà': 'Contenitore ritirato pieno per meno di metà.',
      Pieno: 'Contenitore ritirato pieno.',
      'Oltre il bordo': 'Contenitore ritirato pieno oltre il bordo.',
    }),
    photo('Foto del carico'),
  ],
};

export const TANK_REFILL: ChecklistModel = {
  name: 'Rifornimento e pulizia',
  fields: [
    number('Quanti litri hai caricato?', 'Litri caricati: {numero}.'),
    yesNo('Cisterna pulita?', 'Cisterna pulita.'),
    photo(),
  ],
};

export const WASHROOM_REFILL: ChecklistModel = {
  name: 'Sostituzione e ricarica',
  fields: [
    yesNo('Sostituito con uno pulito?', 'Sostituzione eseguita.'),
    yesNo('Ricariche complete?', 'Ricariche complete.'),
  ],
};

export const WATER_COFFEE_REFILL: ChecklistModel = {
  name: 'Rifornimento e sanificazione',
  fields: [
    optional(number('Quante confezioni hai consegnato?', 'Confezioni consegnate: {numero}.')),
    yesNo('Sanificazione fatta?', 'Sanificazione eseguita.'),
  ],
};

export const FIRE_SAFETY_CHECK: ChecklistModel = {
  name: 'Controllo periodico',
  fields: [
    yesNo('Carico e pronto all’uso?', 'Dispositivo carico e pronto all’uso.', 'Dispositivo non pronto all’uso.'),
    yesNo('Sigillo e cartellino in ordine?', 'Sigillo e cartellino in ordine.'),
    optional(text('Hai trovato anomalie?')),
    photo('Foto del cartellino'),
  ],
};

export const PLANT_CARE: ChecklistModel = {
  name: 'Cura delle piante',
  fields: [
    yesNo('Piante annaffiate?', 'Piante annaffiate.'),
    yesNo('Foglie pulite?', 'Foglie pulite.'),
    optional(number('Quante piante hai sostituito?', 'Piante sostituite: {numero}.')),
  ],
};
