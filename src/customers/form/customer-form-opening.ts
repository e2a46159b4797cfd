import { sameVatNumber } from '../../domain/fiscal-identity/vat-number';
import { log } from '../../platform/log';
import {
  normalizeVatValue,
  type CustomerFieldName,
  type SomeCustomerFields,
} from '../../store/customers/customer-fields';
import type { CustomerRecord } from '../../store/customers/records';
import { readCustomer } from '../../store/customers/customers';
import { hasPermission } from '../../store/permissions/active-permissions';
import { currentCustomerId } from '../../sync/cloud-ids/customer-renames';
import { hasOwnQueuedCommands } from '../../sync/outbox/queue/outbox-queries';
import { ruleText } from '../../sync/refusals/rule-text';
import { Observed } from '../../platform/observed';
import {
  companyDataNotice,
  describeCompanyDataEffect,
  type CompanyData,
  type CompanyDataSource,
  type FormNotice,
} from '../company-data/company-data';
import { lookUpCompany } from '../company-data/company-lookup';
import { duplicateCustomerOnline, type DuplicateMatch } from '../saving/duplicate-online';
import {
  adopting,
  changesOf,
  hasNews,
  reloaded,
  startingDraft,
  typedFields,
  withCompanyData,
  withDenominationToggled,
  withKind,
  withText,
  type CustomerDraft,
  type CustomerSeed,
} from './customer-draft';
import type { CustomerFormPlace, CustomerFormState } from './customer-form-state';
import { customerFormView } from './customer-form-view';
import { completeVatToLookUp, customerDataDiffers } from './existing-customer';
import { linkCard } from './link-card';
import { chooseExisting, saveDraft, updateExisting } from './save-draft';

const EXISTS: FormNotice = {
  tone: 'muted',
  text: 'Questo cliente esiste già: ecco la sua scheda con i dati nuovi. Controlla e salva.',
};

/**
 * One opening of the form. It stands beside the drawing: whatever was asked during an opening and is answered after its
 * end changes nothing.
 */
export class CustomerFormOpening {
  readonly state: Observed<CustomerFormState>;
  private readonly customerId: string | null;
  private readonly seedText: string;
  private place: CustomerFormPlace;
  private isOver = false;
  private lastLookedFor: string | null = null;

  constructor(place: CustomerFormPlace, customer: CustomerRecord | null, seed: CustomerSeed | null) {
    this.place = place;
    this.customerId = customer?.id ?? null;
    this.seedText = JSON.stringify(seed);
    const before = startingDraft(customer, seed && { fields: seed.fields }).fields;
    this.state = new Observed<CustomerFormState>({
      draft: startingDraft(customer, seed),
      notice: seed?.qr ? companyDataNotice('qr', describeCompanyDataEffect(before, seed.qr)) : null,
      errorText: null,
      question: null,
      isLookingUp: false,
      isReadingCard: false,
      isChecking: false,
    });
  }

  /** Whether the same is still asked for. The customer may have got another id, or been read again with other data. */
  isFor(customer: CustomerRecord | null, seed: CustomerSeed | null): boolean {
    const idNow = (id: string | null | undefined) => (id ? currentCustomerId(id) : null);
    return idNow(customer?.id) === idNow(this.customerId) && JSON.stringify(seed) === this.seedText;
  }

  serve(place: CustomerFormPlace): void {
    this.place = place;
  }

  begin(): void {
    this.isOver = false;
    this.lookForExisting();
  }

  end(): void {
    this.isOver = true;
  }

  private set(changes: Partial<CustomerFormState>): void {
    this.state.set({ ...this.state.get(), ...changes });
  }

  private get draft(): CustomerDraft {
    return this.state.get().draft;
  }

  readonly type = (name: CustomerFieldName, text: string): void => {
    this.set({ draft: withText(this.draft, name, text) });
    if (name === 'vatNumber') this.lookForExisting();
  };

  readonly typeInvoiceEmail = (invoiceEmail: string): void => this.set({ draft: { ...this.draft, invoiceEmail } });

  readonly chooseKind = (kind: CustomerDraft['kind']): void => this.set({ draft: withKind(this.draft, kind) });

  readonly toggleDenomination = (): void => this.set({ draft: withDenominationToggled(this.draft) });

  readonly clearNotice = (): void => this.set({ notice: null });

  readonly dismissQuestion = (): void => this.set({ question: null });

  private findSame(fields: SomeCustomerFields): Promise<DuplicateMatch | null> {
    const { executor, db, locationId } = this.place;
    return duplicateCustomerOnline(executor, db, locationId, fields);
  }

  /** As soon as a new customer has a whole VAT number, somebody who has it already takes their place. */
  private lookForExisting(): void {
    const vatNumber = completeVatToLookUp(this.draft.fields.vatNumber);
    if (this.draft.edited || vatNumber === null || vatNumber === this.lastLookedFor) return;
    this.lastLookedFor = vatNumber;
    void this.adoptSame({ vatNumber, fiscalCode: null });
  }

  private async adoptSame(ids: SomeCustomerFields): Promise<void> {
    try {
      const match = await this.findSame(ids);
      const { draft, question } = this.state.get();
      if (this.isOver || draft.edited || question || match === null || match.archived) return;
      if (!sameVatNumber(draft.fields.vatNumber, ids.vatNumber)) return;
      this.set({ draft: adopting(draft, match.customer), notice: EXISTS });
    } catch (error) {
      log.warn('clienti: controllo del cliente esistente non riuscito', error);
    }
  }

  /** Takes over what a code or the register of companies says. */
  readonly fill = (data: CompanyData, source: CompanyDataSource): void => {
    const effect = describeCompanyDataEffect(this.draft.fields, data);
    const draft = withCompanyData(this.draft, data);
    this.set({ draft, notice: companyDataNotice(source, effect) });
    if (draft.edited) return;
    this.lastLookedFor = completeVatToLookUp(draft.fields.vatNumber);
    void this.adoptSame(draft.fields);
  };

  readonly lookUpCompany = async (): Promise<void> => {
    const { executor, locationId } = this.place;
    const vatNumber = normalizeVatValue(this.draft.fields.vatNumber);
    if (vatNumber === null || this.state.get().isLookingUp) return;
    this.set({ isLookingUp: true, notice: null });
    const answer = await lookUpCompany(executor, locationId, vatNumber);
    if (this.isOver) return;
    this.set({ isLookingUp: false });
    // The operator has gone on, to another number or to saving what they see.
    const { draft, question, isChecking } = this.state.get();
    if (question || isChecking || !sameVatNumber(draft.fields.vatNumber, vatNumber)) return;
    if ('company' in answer) this.fill(answer.company, 'lookup');
    else this.set({ notice: { tone: 'danger', text: answer.text } });
  };

  /** Links the customer to the owner of the card. */
  readonly readCard = async (token: string): Promise<void> => {
    if (this.state.get().isReadingCard) return;
    this.set({ isReadingCard: true, notice: null });
    const { notice, joined } = await linkCard(this.place, this.draft.edited, token);
    if (this.isOver) return;
    this.set({ isReadingCard: false, notice });
    if (joined === null) return;
    if (!hasNews(this.draft)) return this.set({ draft: reloaded(this.draft, joined) });
    const later = 'I dati aggiornati si vedono dopo il salvataggio: chiudi e riapri la scheda.';
    this.set({ notice: { ...notice, text: `${notice.text} ${later}` } });
  };

  get mayWrite(): boolean {
    return hasPermission(this.place.db, this.place.locationId, 'customer.write');
  }

  /** Why the cloud didn't take what was saved last. A correction that is on its way has yet to be answered. */
  readonly readRefusal = (): string | null => {
    const { known } = this;
    if (!known?.refusedRule || hasOwnQueuedCommands(this.place.db, known.id)) return null;
    return ruleText(known.refusedRule);
  };

  /** Whoever is edited, as the till has them now. */
  private get known(): CustomerRecord | null {
    const { db, locationId } = this.place;
    const { edited } = this.draft;
    return edited && readCustomer(db, locationId, currentCustomerId(edited.id));
  }

  readonly save = (): void => {
    const { draft, isChecking } = this.state.get();
    if (this.isOver || isChecking || customerFormView(draft, { mayWrite: this.mayWrite }).missing !== null) return;
    if (!draft.edited) return void this.saveNew(draft);
    // Whoever scanned or looked up a customer may not know that the till has them with other data.
    const asks = draft.filledFromOutside && Object.keys(changesOf(draft)).length > 0;
    const archived = this.known === null;
    if (asks || archived) this.set({ question: { customer: draft.edited, archived } });
    else this.write(draft);
  };

  private async saveNew(draft: CustomerDraft): Promise<void> {
    this.set({ isChecking: true, errorText: null });
    let match: DuplicateMatch | null;
    try {
      match = await this.findSame(draft.fields);
    } catch (error) {
      log.error('clienti: controllo dei doppioni non riuscito', error);
      const errorText = 'Non è stato possibile controllare i clienti già presenti: riprova.';
      if (!this.isOver) this.set({ isChecking: false, errorText });
      return;
    }
    if (this.isOver) return;
    this.set({ isChecking: false });
    // The operator went on typing, so the answer is about somebody else.
    if (this.draft !== draft) return this.save();
    if (match === null) return this.write(draft);
    const typed = typedFields(draft);
    if (match.archived || customerDataDiffers(match.customer, typed)) return this.set({ question: match });
    const { db, locationId } = this.place;
    this.finish(() => chooseExisting(db, locationId, match, draft.invoiceEmail), SAVE_FAILED);
  }

  /** The operator agrees to the update. */
  readonly confirmUpdate = (): void => {
    const { question, draft } = this.state.get();
    this.set({ question: null });
    if (this.isOver || question === null) return;
    if (draft.edited && !question.archived && this.known === null) return this.save();
    if (draft.edited) this.write(draft, UPDATE_FAILED);
    else this.update(question, typedFields(draft));
  };

  private write(draft: CustomerDraft, failure = SAVE_FAILED): void {
    const { db, locationId } = this.place;
    this.finish(() => saveDraft(db, locationId, draft), failure);
  }

  private update(match: DuplicateMatch, typed: SomeCustomerFields): void {
    const { db, locationId } = this.place;
    const { invoiceEmail } = this.draft;
    this.finish(() => updateExisting(db, locationId, match, typed, invoiceEmail), UPDATE_FAILED);
  }

  private finish(save: () => string, { message, text }: typeof SAVE_FAILED): void {
    let id: string;
    try {
      id = save();
    } catch (error) {
      log.error(message, error);
      return this.set({ errorText: text });
    }
    // A second tap must not save a second customer.
    this.end();
    this.set({ errorText: null });
    this.place.onQueued();
    this.place.onSaved(id);
  }
}

const SAVE_FAILED = {
  message: 'clienti: cliente non salvato',
  text: 'Non è stato possibile salvare il cliente su questa cassa: riprova.',
};
const UPDATE_FAILED = {
  message: 'clienti: cliente già presente non aggiornato',
  text: 'Non è stato possibile aggiornare il cliente su questa cassa: riprova.',
};
