import type { OrderRule } from './order-rules';
import type { PaymentRule } from './payment-rules';
import type { KeypadBlock } from '../../domain/register/keypad';
import { WORK_RULES } from './work-rule-text';

const ALREADY_PAID = 'Questo ordine ha già un incasso.';

/** Why the cloud refused something about an order or a payment. Every rule of the tables has its sentence. */
const OF_THE_CLOUD: Record<OrderRule | PaymentRule, string> = {
  no_price_for_channel: 'Questo prodotto non ha un prezzo per la sala.',
  invalid_modifier_option: 'Una delle scelte non esiste più a catalogo.',
  product_not_found: 'Questo prodotto non è più a catalogo.',
  order_not_found: 'Il server non ha questo ordine: la sua apertura non è mai arrivata o è stata scartata.',
  order_item_not_found: 'Il server non ha questa riga: è stata tolta da un altro dispositivo o non è mai arrivata.',
  table_occupied: 'Quel tavolo era già occupato: l’ordine è rimasto dov’era.',
  table_not_orderable: 'Quel tavolo non c’è più: è stato unito a un altro o tolto.',
  order_customer_not_found:
    'La scheda di questo cliente non c’è più, forse è stata unita a un’altra: se serve, scegli di nuovo il cliente.',
  order_address_not_found: 'Questo indirizzo non è più nella scheda del cliente: sull’ordine restano via e numero.',
  delivery_zone_not_found: 'Quella zona di consegna non c’è più.',
  delivery_zone_archived: 'Quella zona di consegna è stata archiviata.',
  delivery_not_applicable: 'Questo ordine non è una consegna.',
  item_price_invalid: 'Il prezzo di una riga non può essere negativo.',
  item_price_not_editable: 'Il prezzo di questa riga non si cambia.',
  order_already_paid: ALREADY_PAID,
  charged_amount_exceeds_residual: 'Quel conto era già pagato, tutto o in parte.',
  charged_amount_mismatch: 'La cifra incassata e quella richiesta non coincidono.',
  payment_id_taken: 'Brimel ha già un altro incasso con lo stesso codice.',
  customer_not_found:
    'La scheda del cliente di questo incasso non c’è più, forse è stata unita a un’altra: scegli di nuovo il cliente.',
  invoice_customer_required: 'Una fattura vuole il cliente: sceglilo.',
  invoice_to_follow_requires_fiscal_id:
    'Il cliente non ha partita IVA italiana o codice fiscale: completa i suoi dati e premi «Ritenta», o scegli un altro cliente.',
  delivery_note_requires_invoice_to_follow: '«Consegna con DDT» vale solo con «Fattura a seguire».',
  lottery_code_invalid: 'Il codice lotteria non è valido.',
  order_id_taken: 'Questo ordine esiste già su un altro dispositivo.',
  order_not_open: "L'ordine è stato chiuso altrove: non accetta più modifiche.",
  order_reconcile_conflict: "L'ordine era già chiuso quando questo gesto è arrivato al server.",
  modifier_option_not_owned: 'Una delle scelte non appartiene a questo prodotto.',
  invalid_modifier_selection: 'Questo prodotto vuole una scelta che la cassa non sa chiedere.',
  modifier_line_below_zero: 'Con queste scelte il piatto andrebbe sotto zero: togli una delle voci che scontano.',
  item_is_a_modifier: 'Questa riga è già una scelta di un piatto: i modificatori si mettono sul piatto.',
  item_already_deleted: "Questa riga è stata tolta dall'ordine su un altro dispositivo.",
  item_has_no_product: 'Questa riga non ha un prodotto a catalogo: non ci sono modificatori da scegliere.',
  invalid_quantity: 'La quantità deve essere almeno 1.',
  order_item_id_taken: 'Questa riga esiste già su un altro dispositivo.',
  till_price_not_accepted: 'Questo prodotto adesso ha un prezzo suo: si batte con un tocco, senza chiedere niente.',
  till_price_invalid: 'Il prezzo battuto non è valido: serve un importo maggiore di zero.',
  till_vat_rate_invalid: "Quell'aliquota non è fra quelle di questa sede.",
  till_name_required:
    'Questo prodotto vuole una descrizione battuta in cassa, e questa cassa non lo sapeva: chiedi il permesso di leggere il menu, poi riscarica il Catalogo.',
  till_name_not_accepted: 'Questo prodotto porta il proprio nome: la cassa non lo rinomina.',
  delivery_fee_not_removable: 'La riga di consegna non si toglie da qui.',
  delivery_fee_already_paid: 'La consegna è già stata pagata: la zona non si cambia più.',
  item_already_paid: 'Questa riga è già stata pagata: non si può più cambiare.',
  item_quantity_below_handled:
    'Il cliente ha già ritirato più pezzi di così: la quantità non può scendere sotto quelli ritirati.',
  item_change_orphans_discount: 'Con questa modifica lo sconto resterebbe senza righe da scontare.',
  item_already_fired: 'La comanda è già stampata: la nota non si cambia più.',
  item_priced_by_option: 'Il prezzo è quello della scelta sotto: battilo su quella riga.',
  free_item_name_required: 'Il prodotto libero vuole un nome.',
  free_item_price_invalid: 'Il prezzo del prodotto libero non è valido.',
  free_item_vat_rate_invalid: "Quell'aliquota non è fra quelle di questa sede.",
  discount_input_ambiguous: 'Uno sconto è una percentuale oppure un importo, non tutti e due.',
  discount_invalid_amount: "L'importo dello sconto non è valido.",
  discount_invalid_percent: 'La percentuale di sconto deve stare fra 0 e 100.',
  discount_exceeds_total: "Lo sconto supera il totale dell'ordine.",
  discount_item_not_found: 'Una delle righe da scontare non è più nell’ordine.',
  discount_item_not_discountable: 'Quella riga non si sconta.',
  discount_on_paid_item: 'Questo ordine ha già un incasso: non si sconta più.',
  course_not_found: 'Quel «segue» non è più nell’ordine.',
  course_has_no_items: 'Quel «segue» non ha righe da annunciare.',
  invalid_item_transition: 'Una riga è in uno stato da cui non si può inviare.',
  reprint_sheet_choice_required: 'Una ristampa con righe nuove vuole la scelta: un foglio o due.',
};

/** Rules of the till's own, and what it says of fiscal reports. */
const OF_THE_TILL = {
  permission_missing: 'Questo accesso non ha il permesso per questo gesto su questa sede.',
  authorization_invalid:
    'Autorizzazione non più valida o scaduta: chi ha autorizzato deve rientrare, oppure scarta il gesto e rifallo.',
  total_too_high: 'Così il conto supera 21 milioni di euro: controlla il numero che hai digitato.',
  payments_unknown:
    'Un’altra cassa ha appena incassato su questo ordine: un attimo, e si vede quali righe sono pagate.',
  card_under_way: 'Una carta di questo ordine è ancora da chiarire: aspetta l’esito, poi riprova.',
  customer_refused:
    'Il cliente di questo incasso non è ancora su Brimel: correggi i suoi dati e l’incasso parte da solo, o scegli un altro cliente.',
  invalid_fiscal_day: 'La data di questo ordine non è valida.',
  permission_denied:
    'Con questo accesso la cassa non può registrare i documenti fiscali su Brimel: serve un profilo cassiere, responsabile o titolare.',
  fiscal_printer_not_found: 'La stampante di questa chiusura non è più su Brimel: l’ufficio può rimetterla.',
  receipt_not_requested: 'Brimel non ha una riga per questo documento: non risulta richiesto.',
  receipt_not_printed_in_location: 'Brimel risulta emettere questo documento nel cloud, non dalla stampante in sede.',
  receipt_fiscal_numbers_missing: 'Mancano dei numeri fiscali: il documento non si può registrare su Brimel.',
  receipt_fiscal_numbers_conflict:
    'Su Brimel questo documento è già registrato con numeri diversi: serve un controllo.',
  command_send_interrupted:
    'L’invio di un comando si è interrotto a metà: la cassa non sa se il server l’abbia ricevuto.',
  command_retries_exhausted: 'Un comando è stato ritentato troppe volte senza riuscire: la cassa ha smesso di provare.',
  command_kind_unknown: 'Questa versione della cassa non sa spedire uno dei comandi in coda.',
  command_variables_unreadable: 'Un comando in coda porta dei dati illeggibili e non si può spedire.',
  order_id_diverged: 'Il server chiama questo ordine con un nome che su questa cassa è già di un altro ordine.',
  lan_not_forwardable: 'La cassa madre non fa questo gesto per un palmare.',
  lan_unknown_order: 'La cassa madre non ha questo ordine.',
  lan_order_not_open: 'Sulla cassa madre questo ordine è già chiuso.',
  lan_invalid: 'La cassa madre non ha potuto ripetere questo gesto sul suo ordine.',
  command_auto_discarded: 'È rimasto fermo più di un giorno: la cassa lo ha lasciato.',
  command_unsendable: 'Brimel non ha dato nessuna risposta utile.',
};

const KEYPAD_BLOCKS: Record<KeypadBlock, string> = {
  no_write_permission: 'Non hai il permesso di scrivere su questo ordine.',
  busy: 'Un attimo: la cassa sta scrivendo.',
  price_edit_unavailable: 'Il prezzo di una riga non si cambia da qui.',
  needs_line_selection: 'Scegli prima una riga.',
  needs_a_number: 'Digita un numero.',
  order_already_paid: ALREADY_PAID,
};

const RULES: ReadonlyMap<string, string> = new Map(
  Object.entries({ ...KEYPAD_BLOCKS, ...WORK_RULES, ...OF_THE_TILL, ...OF_THE_CLOUD }),
);

const UNKNOWN_RULE = 'Brimel lo ha rifiutato, e questa versione della cassa non sa dire perché: chiedi all’ufficio.';

/** The sentence for a person; empty without a rule, so that each place can say what it knows instead. */
export const ruleText = (rule: string | null): string => (rule ? (RULES.get(rule) ?? UNKNOWN_RULE) : '');

/** Undefined for what is no reason of the keypad's. */
export const keypadBlockText = (block: string): string | undefined =>
  Object.hasOwn(KEYPAD_BLOCKS, block) ? KEYPAD_BLOCKS[block as KeypadBlock] : undefined;

export const DRAFT_ORDER_TEXT = 'Ancora niente su questo ordine: tocca un prodotto per aggiungerlo.';
