import { PosButton } from '../../../ui/kit/controls/pos-button';
import { PosDialog } from '../../../ui/kit/surfaces/pos-dialog';
import { useMenuEdit, type MenuEditSession } from './menu-edit-session';

/** What the operator has to know about a change of the menu. */
export function EditNotice({ session }: { session: MenuEditSession }) {
  useMenuEdit(session);
  const notice = session.noticeInFront();
  return (
    <PosDialog
      visible={notice !== null}
      title={notice?.title ?? ''}
      text={notice?.message}
      onDismiss={session.dismissNotice}
      actions={<PosButton label="Ho capito" onPress={session.dismissNotice} />}
    />
  );
}
