import { PosText } from '../../ui/kit/text/pos-text';
import type { Stage } from './stage';
import { StatusBlock } from './status-block';

/** Nobody leaves before the money is written: whoever took it again meanwhile would take it twice. */
export const STORING_STAGE: Stage = {
  body: (
    <StatusBlock icon="triangle-alert" tone="warning" title="La memoria di questo dispositivo è piena">
      <PosText>
        Fai spazio: appena può, la cassa scrive l’incasso da sola. Non chiudere l’app e non incassare di nuovo.
      </PosText>
    </StatusBlock>
  ),
  onDismiss: () => {},
  width: 640,
};
