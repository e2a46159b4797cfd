import { formatEuro } from '../../ui/kit/text/euro';
import { PosText } from '../../ui/kit/text/pos-text';
import type { Bill } from '../dialog/bill';
import type { Checkout } from '../dialog/checkout';
import { resolveQuickPrint } from '../rules/quick-print';
import { wayOut, type Stage } from '../dialog/stage';
import { StageButton } from '../dialog/stage-button';
import { StatusBlock } from '../dialog/status-block';

/** Whoever came to take money reads that there is none to take, before the order leaves the table. */
export function paidStage(checkout: Checkout, bill: Bill): Stage {
  const isUncooked = bill.waitsForKitchen && !resolveQuickPrint(checkout.opened.print).sendUnsent;
  const { text, ...status } = bill.overpaidCents > 0 ? tooMuchPaid(bill) : allPaid(bill, isUncooked);
  return {
    body: (
      <StatusBlock {...status}>
        <PosText>{text}</PosText>
        {isUncooked && (
          <PosText tone="warning" weight="medium">
            {NOT_COOKED}
          </PosText>
        )}
        {bill.overpaidCents > 0 && bill.hasReceipt && <PosText>{RECEIPT_STAYS}</PosText>}
        {bill.overpaidCents > 0 && bill.paidByGiftCard && <PosText weight="medium">{GIFT_CARD_IS_NO_CASH}</PosText>}
        {bill.overInvoicedCents > 0 && (
          <PosText tone="warning" weight="medium">
            {overInvoicedText(bill.overInvoicedCents)}
          </PosText>
        )}
      </StatusBlock>
    ),
    actions: <StageButton label="Chiudi il conto" onPress={() => checkout.closeBill(bill)} />,
    cancel: wayOut('Annulla', checkout.close),
    width: 640,
  };
}

const NOT_COOKED = 'La cucina non ce l’ha ancora: se lo chiudi adesso, non lo prepara nessuno.';
const RECEIPT_STAYS =
  'Lo scontrino già fatto resta negli incassi del giorno per intero, finché non lo annulli («Storna») e lo rifai.';
const GIFT_CARD_IS_NO_CASH = 'Quello che è stato pagato con una gift card non si ridà in contanti.';

export const overInvoicedText = (cents: number) =>
  `Sulla fattura a seguire ci sono ${formatEuro(cents)} di troppo: dillo a chi la fa, prima che parta.`;

type PaidBill = Pick<Bill, 'overpaidCents' | 'totalCents'>;

const allPaid = ({ totalCents }: PaidBill, isUncooked: boolean) =>
  ({
    icon: 'circle-check',
    tone: 'success',
    title: 'Niente da incassare',
    text:
      totalCents > 0
        ? `Questo conto di ${formatEuro(totalCents)} è già pagato${isUncooked ? '' : ': resta solo da chiudere'}.`
        : `Questo conto è di ${formatEuro(totalCents)}: ${isUncooked ? 'non c’è niente da pagare' : 'resta solo da chiudere, senza scontrino'}.`,
  }) as const;

const tooMuchPaid = ({ overpaidCents, totalCents }: PaidBill) =>
  ({
    icon: 'banknote',
    tone: 'warning',
    title: `Da restituire ${formatEuro(overpaidCents)}`,
    text: `Il conto è di ${formatEuro(totalCents)}, e ne sono stati pagati ${formatEuro(totalCents + overpaidCents)}: ridai la differenza, poi chiudilo.`,
  }) as const;
