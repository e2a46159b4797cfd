import { Screen } from '../../../ui/kit/surfaces/screen';
import type { ScreenProps } from '../../../ui/routes/pos-screens';
import { ChecklistEditorScreen } from '../checklists/checklist-editor-screen';
import { ChecklistsScreen } from '../checklists/checklists-screen';

function WorkChecklist({ templateId }: ScreenProps['WorkChecklist']) {
  return (
    <Screen belowBar>
      <ChecklistEditorScreen templateId={templateId} />
    </Screen>
  );
}

export const CHECKLIST_SCREENS = { WorkChecklists: ChecklistsScreen, WorkChecklist };
