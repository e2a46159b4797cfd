import { troubleLabel, troubleRule, troubleText } from '../../../domain/troubles/trouble';
import { noteSeen } from '../../../links/troubles/trouble-board';
import { useTroubles } from '../../../links/troubles/use-troubles';
import type { AlertEntry } from '../../../ui/alerts/alert-entry';
import { PosButton } from '../../../ui/kit/controls/pos-button';
import { PosText } from '../../../ui/kit/text/pos-text';

/** What went wrong with an order and nothing else here tells of, wherever in the house it was found. */
export const useTroubleAlertEntries = (): AlertEntry[] =>
  useTroubles('calls').map((trouble) => ({
    id: `trouble:${trouble.id}`,
    label: troubleLabel(trouble),
    count: 1,
    severity: 'danger',
    icon: 'triangle-alert',
    detail: (
      <>
        <PosText>{troubleText(trouble)}</PosText>
        {troubleRule(trouble).canBeSeenTo && <PosButton label="Ci penso io" onPress={() => noteSeen([trouble.id])} />}
      </>
    ),
  }));
