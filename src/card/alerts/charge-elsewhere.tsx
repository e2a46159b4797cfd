import { settlePayment } from '../../accounts/authorize/settle-payment';
import { clockTime } from '../../domain/time/clock-time';
import { PosButton } from '../../ui/kit/controls/pos-button';
import { Row } from '../../ui/kit/layout/row';
import { Stack } from '../../ui/kit/layout/stack';
import { PosText } from '../../ui/kit/text/pos-text';
import { useTill } from '../../ui/navigation/till';
import { settleChargeElsewhere, type ChargeElsewhere } from '../cloud/charges-elsewhere';

/** The cloud says neither how much it was nor for which order: the slip of the terminal does. */
export function ChargeElsewhereQuestion({ charge }: { charge: ChargeElsewhere }) {
  const { db } = useTill();
  const { heardAt, maskedPan } = charge;
  const card = maskedPan ? `Carta ${maskedPan}` : 'Una carta';
  return (
    <Stack>
      <PosText weight="medium">{`${card} addebitata alle ${clockTime(heardAt)} dal dispositivo di prima`}</PosText>
      <PosText variant="caption" tone="muted">
        Guarda l’importo sul terminale. Se quell’ordine risulta ancora da pagare, l’incasso non è registrato.
      </PosText>
      <Row wrap>
        <PosButton
          label="È sistemata"
          variant="outlined"
          onPress={() => void settlePayment(() => settleChargeElsewhere(db, charge))}
        />
      </Row>
    </Stack>
  );
}
