import { isFiscalReportKind } from '../../domain/commands/command-kinds';
import type { PermissionKey } from '../../domain/permission-keys';
import { PAYMENT_WRITE_PERMISSION } from '../../accounts/bar/device-mode';
import { PERMISSION_MISSING_RULE } from '../../sync/outbox/queue/command-state';
import type { FlaggedCommand } from '../../sync/outbox/queue/outbox-queries';
import { GIVE_BACK, isAboutBill, isInvoicedLater, UNDO } from './payment-question';
import type { SyncDesk } from './sync-desk';

/** One way out of what got stuck, and what it leads to. */
interface StuckAnswer {
  label: string;
  color: 'neutral' | 'error';
  does: string;
  needs: PermissionKey;
  act: (command: FlaggedCommand) => void;
}

const retryWith = (desk: SyncDesk, does: string, needs: PermissionKey): StuckAnswer => ({
  label: 'Ritenta',
  color: 'neutral',
  does: `«Ritenta»: ${does}`,
  needs,
  act: desk.retry,
});

const howAgain = ({ rule }: FlaggedCommand, otherwise: string): string =>
  rule === PERMISSION_MISSING_RULE ? 'lo manda adesso a nome tuo.' : otherwise;

export const gestureAnswers = (desk: SyncDesk, command: FlaggedCommand): StuckAnswer[] => [
  retryWith(desk, howAgain(command, 'lo manda di nuovo così com’è.'), 'order.write'),
  {
    label: 'Scarta',
    color: 'error',
    does: isFiscalReportKind(command.kind)
      ? '«Scarta»: non parte più, e su Brimel manca. L’ufficio lo legge fra le anomalie.'
      : '«Scarta»: non parte più, e vale quello che c’è su Brimel.',
    needs: 'order.write',
    act: desk.askToDiscard,
  },
];

/** The money is in the drawer and the receipt with the guest: each way leaves the cloud equal to them. */
export const paymentAnswers = (desk: SyncDesk, command: FlaggedCommand): StuckAnswer[] => [
  isAboutBill(command)
    ? {
        label: 'Tieni i soldi',
        color: 'neutral',
        does: '«Tieni i soldi»: restano in cassa, lo scontrino vale e Brimel registra l’incasso.',
        needs: PAYMENT_WRITE_PERMISSION,
        act: desk.keepMoney,
      }
    : retryWith(
        desk,
        howAgain(command, 'manda di nuovo l’incasso con lo stesso cliente, se hai completato i suoi dati.'),
        PAYMENT_WRITE_PERMISSION,
      ),
  {
    ...(isInvoicedLater(command)
      ? { label: UNDO, does: `«${UNDO}»: lo scontrino, se è uscito, si annulla, e Brimel non registra niente.` }
      : {
          label: GIVE_BACK,
          does: `«${GIVE_BACK}»: tornano al cliente, lo scontrino si annulla e Brimel non registra niente.`,
        }),
    color: 'error',
    needs: PAYMENT_WRITE_PERMISSION,
    act: desk.askToReturn,
  },
];
