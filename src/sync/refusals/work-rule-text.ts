import { CUSTOMER_RULE_TEXTS } from './customer-rule-text';

/** Why the cloud refused something about a work, a task, an asset or their customers, by its rule. */
export const WORK_RULES = {
  ...CUSTOMER_RULE_TEXTS,
  work_not_assigned_to_me: "Questo intervento non è più assegnato a te. Torna all'elenco e ricarica.",
  work_canceled_read_only: "Questo intervento è annullato e non si può più modificare. Solo l'ufficio può riaprirlo.",
  work_archived_read_only:
    'Questo intervento è archiviato e non si può più modificare. Chiedi all’ufficio di riaprirlo.',
  work_customer_not_found: 'Questo cliente non esiste in questa sede.',
  work_address_not_found: "Quell'indirizzo non è del cliente scelto. Sceglilo di nuovo.",
  work_task_not_allowed: 'Questa è una mansione: questa operazione vale solo per gli interventi.',
  work_intervention_not_allowed: 'Il preavviso e la checklist sono delle mansioni, non degli interventi.',
  manual_quantity_required: 'Inserisci la quantità.',
  invalid_quantity: 'La quantità non è valida.',
  quantity_not_accepted_for_from_segments:
    'Su una riga a ore la quantità sono le ore registrate: non si scrive a mano.',
  price_missing_in_price_list:
    "Questo prodotto non ha un prezzo sul listino degli interventi: chiedi all'ufficio di inserirlo.",
  work_channel_price_list_missing: "Per questa sede non è configurato il listino degli interventi: chiedi all'ufficio.",
  record_work_nothing_to_record: 'Non c’è niente da registrare: indica le ore oppure chiudi l’intervento.',
  segment_staff_member_required: 'Scegli il tecnico a cui vanno le ore.',
  status_contradicts_planned_dates: "Le date pianificate non sono compatibili con questo stato: chiedi all'ufficio.",
  work_media_missing: 'Una foto non è stata caricata: scattala di nuovo.',
  work_already_invoiced:
    "Questo intervento è già stato fatturato: righe e contratto sono bloccati. Le ore si possono ancora correggere; per tutto il resto chiama l'ufficio.",
  work_not_completable:
    "Per chiudere l'intervento registra almeno un periodo di ore oppure scrivi in «Cosa hai fatto».",
  work_checklist_incomplete:
    'Alcuni campi obbligatori della checklist non hanno ancora una risposta: rispondi prima di segnare la mansione come fatta.',
  work_close_incomplete: 'Per chiudere manca ancora qualcosa: completa e premi di nuovo «Fatto».',
  work_checklist_closed: "È già fatto: ora solo l'ufficio può cambiarne le risposte.",
  work_checklist_duplicate: 'Questa checklist è già quella di un servizio dell’intervento.',
  work_deadline_extension_invalid: 'Questa proroga non è più valida: ricarica l’intervento.',
  work_segment_not_mine: 'Queste ore sono di un collega: solo chi le ha registrate può correggerle.',
  work_line_not_mine: 'Questa riga non appartiene a un tuo intervento.',
  staff_member_segment_overlap:
    'Hai già delle ore registrate per quel periodo, su questo intervento o su un altro. Controlla i periodi qui sotto e correggi quello che si sovrappone.',
  segment_end_before_start: "L'ora di fine deve essere successiva a quella di inizio.",
  segment_line_not_service: 'Le ore si possono imputare solo a una riga di manodopera oraria.',
  segment_line_not_hourly: 'Le ore si possono imputare solo a una riga di manodopera oraria.',
  line_has_imputed_segments: 'Su questa riga ci sono delle ore imputate: toglile prima di rimuovere la riga.',
  checklist_value_invalid: 'Una delle risposte non è valida per il suo campo.',
  checklist_field_not_found:
    'Quel campo non è più nella checklist: qualcuno ha cambiato il modello. Ricarica e riprova.',
  not_a_staff_member: 'Non risulti fra i dipendenti di questa sede.',
  staff_member_inactive: 'La tua scheda in questa sede è stata disattivata: non puoi più registrare interventi qui.',
  invalid_status_transition: "Questo passaggio di stato non è consentito da dove si trova adesso l'intervento.",
  asset_already_out: 'Questo bene risulta già fuori: controlla il codice o chiedi all’ufficio.',
  asset_code_unknown: 'Questo codice non è di un bene di questa sede.',
  asset_scan_conflict: 'Questa scansione è già stata registrata per un altro bene: rifai la scansione.',
  rental_already_returned: 'Questo bene risulta già ritirato: chiedi all’ufficio.',
  work_overdue_blocked:
    'Hai interventi scaduti da più di 72 ore: chiudili o chiedi una proroga. Quello che hai fatto qui è salvato e parte da solo appena sei sbloccato.',
  work_deadline_extension_pending:
    'Hai già chiesto una proroga per questo intervento: aspetta la risposta dell’ufficio.',
  work_media_file_missing: 'Il file della foto non è più sul telefono: scattala di nuovo.',

  record_work_target_required: 'Scegli la riga o il servizio a cui vanno le ore.',
  record_work_slot_incomplete: 'Indica sia l’ora di inizio sia quella di fine.',
  record_work_target_without_slot: 'Hai scelto a che cosa vanno le ore, ma le ore mancano: indicale.',
  from_segments_requires_hourly_service: 'Solo una manodopera oraria prende la quantità dalle ore registrate.',
  work_line_not_over_hour_bank: 'Questa riga non supera il pacchetto di ore: non c’è niente da dividere.',
  work_line_split_minimum_only:
    "Le ore oltre il pacchetto vengono solo dal minimo fatturabile della riga: chiedi all'ufficio.",

  customer_is_lite:
    'Questo cliente è stato registrato dal campo e non ha ancora i dati fiscali: completali prima di collegarlo a un contratto o a una fattura.',
  legal_field_required: 'Della sede legale servono indirizzo, CAP e città.',
  contract_not_active:
    "Questo contratto non è attivo: può essere ancora una bozza o essere già stato chiuso. Chiedi all'ufficio.",
  work_contract_not_found: 'Questo contratto non esiste più: ricarica e sceglilo di nuovo.',
  work_contract_customer_mismatch: 'Questo contratto è di un altro cliente: scegline uno del cliente dell’intervento.',
  work_address_requires_customer: 'Scegli prima il cliente, poi il suo indirizzo.',
  work_customer_required: 'Scegli il cliente.',
  work_address_required: 'Scegli l’indirizzo dell’intervento.',

  work_note_body_required: 'Scrivi il testo della nota.',
  work_kind_immutable: 'Un intervento non diventa una mansione, né il contrario: creane uno nuovo.',
  work_window_too_wide: 'Il periodo è troppo lungo: scegline uno più breve.',
  work_window_invalid: 'La fine deve venire dopo l’inizio.',
  work_signer_name_required: 'Scrivi il nome di chi firma.',

  checklist_template_not_found: 'Questa checklist non esiste più: ricarica l’elenco.',
  checklist_template_name_required: 'Dai un nome alla checklist.',
  checklist_field_label_required: 'Ogni campo ha bisogno di una domanda: scrivila, oppure togli il campo.',
  checklist_field_options_invalid:
    "Una scelta ha bisogno di almeno un'opzione, e le opzioni devono essere diverse e non vuote.",
  checklist_field_range_invalid:
    'Minimo e massimo di un numero sono decimali con al massimo tre cifre dopo la virgola, e il minimo non può superare il massimo.',
  checklist_field_kind_immutable:
    'Il tipo di un campo salvato non cambia, o le sue risposte non tornerebbero più. Togli il campo e aggiungine uno nuovo.',

  work_remind_days_invalid: 'Il preavviso va da 0 a 365 giorni.',
  recurrence_produces_no_occurrence: 'Quella regola non produce nessuna occorrenza.',
  recurrence_limit_exceeded: 'Una serie ha al massimo 200 occorrenze: accorciala, o falla meno frequente.',
  recurrence_invalid_frequency: 'Scegli ogni quanto si ripete e in quali giorni.',
  recurrence_invalid_interval: '«Ogni» deve essere un numero intero, almeno uno.',
  recurrence_invalid_duration: 'La durata di ogni mansione deve essere di almeno un minuto.',
  recurrence_invalid_weekdays: 'Scegli ogni quanto si ripete e in quali giorni.',
  recurrence_invalid_count: 'Il numero di volte deve essere almeno uno.',
  recurrence_invalid_end_date: 'La serie deve finire dopo il suo inizio.',

  asset_report_disabled: 'Per questo bene non si accettano segnalazioni: chiama l’ufficio.',
  asset_other_customer: 'Questo bene risulta presso un altro cliente.',
  asset_archived: 'Questo bene è archiviato: chiedi all’ufficio.',
  asset_placement_fields_invalid: 'La posizione del bene non è completa: scegli di nuovo il cliente e l’indirizzo.',
  reason_required: 'Scegli il motivo.',
  asset_report_reason_invalid: 'Questo motivo non c’è più: ricarica e sceglilo di nuovo.',
  asset_report_text_too_long: 'La descrizione è troppo lunga: accorciala.',
} as const;

export type WorkRule = keyof typeof WORK_RULES;

export const workRuleText = (rule: string): string | undefined =>
  Object.hasOwn(WORK_RULES, rule) ? WORK_RULES[rule as WorkRule] : undefined;
