import { choice, number, optional, photo, text, yesNo, type ChecklistModel } from './checklist-model';
import { PORTABLE_TOILET_SERVICE } from './starter-checklists';

export interface ChecklistModelSector {
  id: string;
  name: string;
  models: readonly ChecklistModel[];
}

const freeFlow = yesNo('L’acqua scorre bene?', 'Deflusso regolare.', 'Deflusso non regolare.');

/** Checklists for the usual jobs of each trade. */
export const CHECKLIST_MODEL_SECTORS: readonly ChecklistModelSector[] = [
  {
    id: 'sewer',
    name: 'Spurghi e fognature',
    models: [
      {
        name: 'Disostruzione',
        fields: [
          yesNo('Scarico liberato?', 'Scarico liberato.', 'Scarico ancora ostruito.'),
          choice('Che cosa lo ostruiva?', {
            Grasso: 'Ostruzione di grasso.',
            Radici: 'Ostruzione di radici.',
            'Oggetti o detriti': 'Ostruzione di oggetti o detriti.',
          }),
          optional(number('Quanti metri hai pulito?', 'Metri di condotta puliti: {numero}.')),
          yesNo('Serve una videoispezione?', 'Si consiglia una videoispezione.'),
          photo(),
        ],
      },
      {
        name: 'Videoispezione',
        fields: [
          number('Quanti metri hai ispezionato?', 'Metri di condotta ispezionati: {numero}.'),
          yesNo('La condotta è integra?', 'Condotta integra.', 'Condotta danneggiata.'),
          optional(text('Che cosa hai visto?')),
          photo('Foto dei danni'),
        ],
      },
      {
        name: 'Pulizia caditoie',
        fields: [number('Quante caditoie hai pulito?', 'Caditoie pulite: {numero}.'), freeFlow, photo()],
      },
      {
        name: 'Svuotamento fossa biologica',
        fields: [
          number('Quanti metri cubi hai aspirato?', 'Metri cubi aspirati: {numero}.'),
          yesNo('Fossa svuotata del tutto?', 'Fossa svuotata del tutto.', 'Fossa svuotata solo in parte.'),
          yesNo('Pareti lavate?', 'Pareti della fossa lavate.'),
          photo(),
        ],
      },
      {
        name: 'Lavaggio condotte',
        fields: [number('Quanti metri hai lavato?', 'Metri di condotta lavati: {numero}.'), freeFlow, photo()],
      },
      {
        name: 'Pulizia degrassatore',
        fields: [
          yesNo('Grassi rimossi?', 'Grassi rimossi.'),
          yesNo('Vasca lavata?', 'Vasca lavata.'),
          optional(number('Quanti litri hai aspirato?', 'Litri aspirati: {numero}.')),
          photo(),
        ],
      },
    ],
  },
  {
    id: 'portable_toilets',
    name: 'Bagni chimici',
    models: [
      {
        name: 'Consegna',
        fields: [
          yesNo('In piano e stabile?', '{bene}: in piano, stabilità verificata.'),
          yesNo('Carta e sapone caricati?', '{bene}: carta e sapone caricati.'),
          yesNo(
            'Porta e serratura a posto?',
            '{bene}: porta e serratura a posto.',
            '{bene}: porta o serratura guasta.',
          ),
          photo('Foto della posizione'),
        ],
      },
      {
        name: 'Ritiro',
        fields: [
          yesNo('Ritirato?', '{bene}: ritiro eseguito.', '{bene}: ritiro non eseguito.'),
          yesNo('Danni?', '{bene}: rilevati danni, vedi foto.'),
          photo('Foto dei danni'),
        ],
      },
      { name: 'Pulizia', fields: PORTABLE_TOILET_SERVICE.fields },
    ],
  },
  {
    id: 'green',
    name: 'Verde',
    models: [
      {
        name: 'Sfalcio',
        fields: [
          number('Quanti metri quadri hai sfalciato?', 'Metri quadri sfalciati: {numero}.'),
          yesNo('Bordi rifiniti?', 'Bordi rifiniti.'),
          yesNo('Erba raccolta?', 'Erba raccolta.', 'Erba lasciata sul posto.'),
          photo(),
        ],
      },
      {
        name: 'Potatura',
        fields: [
          number('Quante piante hai potato?', 'Piante potate: {numero}.'),
          yesNo('Ramaglie portate via?', 'Ramaglie portate via.', 'Ramaglie lasciate sul posto.'),
          photo(),
        ],
      },
      {
        name: 'Trinciatura',
        fields: [
          optional(number('Quanti metri quadri hai trinciato?', 'Metri quadri trinciati: {numero}.')),
          yesNo('Area ripulita?', 'Area ripulita.'),
          photo(),
        ],
      },
    ],
  },
  {
    id: 'earthworks',
    name: 'Movimento terra',
    models: [
      {
        name: 'Scavo',
        fields: [
          number('Quanti metri cubi hai scavato?', 'Metri cubi scavati: {numero}.'),
          yesNo('Hai trovato tubi o cavi?', 'Trovati tubi o cavi, vedi foto.', 'Nessun tubo o cavo trovato.'),
          yesNo('Scavo messo in sicurezza?', 'Scavo messo in sicurezza.'),
          photo(),
        ],
      },
      {
        name: 'Rinterro',
        fields: [
          optional(number('Quanti metri cubi hai riportato?', 'Metri cubi riportati: {numero}.')),
          yesNo('Terreno compattato?', 'Terreno compattato.', 'Terreno da compattare.'),
          photo(),
        ],
      },
      {
        name: 'Trasporto terre',
        fields: [
          number('Quanti viaggi hai fatto?', 'Viaggi fatti: {numero}.'),
          text('Dove hai scaricato?'),
          photo('Foto del formulario'),
        ],
      },
    ],
  },
  {
    id: 'cleaning',
    name: 'Pulizie',
    models: [
      {
        name: 'Pulizia uffici',
        fields: [
          yesNo('Pavimenti lavati?', 'Pavimenti lavati.'),
          yesNo('Bagni igienizzati?', 'Bagni igienizzati.'),
          yesNo('Cestini svuotati?', 'Cestini svuotati.'),
          optional(text('Note')),
        ],
      },
      {
        name: 'Pulizia cantiere',
        fields: [
          yesNo('Polvere e detriti rimossi?', 'Polvere e detriti rimossi.'),
          yesNo('Rifiuti portati via?', 'Rifiuti portati via.', 'Rifiuti lasciati in cantiere.'),
          photo(),
        ],
      },
    ],
  },
  {
    id: 'maintenance',
    name: 'Manutenzione',
    models: [
      {
        name: 'Sopralluogo',
        fields: [
          text('Che lavoro serve?'),
          yesNo('Si può iniziare subito?', 'Il lavoro può iniziare subito.', 'Il lavoro non può ancora iniziare.'),
          photo(),
        ],
      },
      {
        name: 'Manutenzione ordinaria',
        fields: [
          yesNo('Controlli previsti fatti?', 'Controlli previsti eseguiti.'),
          yesNo('Funziona tutto?', 'Tutto funziona regolarmente.', 'Rilevate anomalie.'),
          optional(text('Che cosa hai sostituito?')),
          photo(),
        ],
      },
      {
        name: 'Riparazione',
        fields: [
          yesNo('Guasto riparato?', 'Guasto riparato.', 'Guasto non ancora riparato.'),
          text('Che cosa hai fatto?'),
          photo(),
        ],
      },
    ],
  },
  {
    id: 'vehicles',
    name: 'Mezzi',
    models: [
      {
        name: 'Revisione mezzo',
        fields: [
          optional(number('Quanti chilometri ha il mezzo?', 'Chilometri del mezzo: {numero}.')),
          yesNo('Olio, liquidi e gomme a posto?', 'Olio, liquidi e gomme a posto.'),
          yesNo('Luci e freni a posto?', 'Luci e freni a posto.'),
          photo(),
        ],
      },
      {
        name: 'Controllo attrezzature',
        fields: [
          yesNo('C’è tutto?', 'Attrezzature complete.'),
          yesNo('È tutto in buono stato?', 'Attrezzature in buono stato.'),
          optional(text('Che cosa manca o è rotto?')),
        ],
      },
    ],
  },
];
