import type { ModifierTargetScope } from '../../../../api/schema-enums';
import { PosButton } from '../../../../ui/kit/controls/pos-button';
import { Stack } from '../../../../ui/kit/layout/stack';
import { PosDialog } from '../../../../ui/kit/surfaces/pos-dialog';
import { attachRefusal, excludeRefusal } from '../draft/draft-rules';
import type { ModifierGroupDraft } from '../draft/modifier-group-draft';
import type { Pick } from './picks';

const PLACES: Record<ModifierTargetScope, string> = {
  product: 'Un piatto',
  category: 'Una categoria',
  menu: 'Un menu',
};

interface PlaceDialogProps {
  visible: boolean;
  draft: ModifierGroupDraft;
  onChoose(pick: Pick): void;
  onClose(): void;
}

/** Asks what kind of place the group gets, or loses. */
export const PlaceDialog = ({ visible, draft, onChoose, onClose }: PlaceDialogProps) => (
  <PosDialog
    visible={visible}
    title="Dove vale"
    onDismiss={onClose}
    cancel={<PosButton label="Annulla" variant="outlined" color="neutral" onPress={onClose} />}
  >
    <Stack>
      {(Object.keys(PLACES) as ModifierTargetScope[]).map((scope) => (
        <PosButton
          key={scope}
          label={PLACES[scope]}
          variant="outlined"
          color="neutral"
          disabledReason={attachRefusal(draft, { scope, targetId: '' })}
          onPress={() => onChoose(scope)}
        />
      ))}
      <PosButton
        label="Tranne un piatto"
        variant="outlined"
        color="neutral"
        disabledReason={excludeRefusal(draft, '')}
        onPress={() => onChoose('exclusion')}
      />
    </Stack>
  </PosDialog>
);
