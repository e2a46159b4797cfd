import { DocumentsScreen } from '../../../../documents/list/documents-screen';
import { DocumentScreen } from '../../../../documents/page/document-screen';
import { useReopenFlow } from '../../../../orders/reopen/use-reopen-flow';
import type { PosScreens, ScreenProps } from '../../../../ui/routes/pos-screens';
import { useTill } from '../../../../ui/navigation/till';

function Documents({ locationId }: ScreenProps['Documents']) {
  return <DocumentsScreen db={useTill().db} locationId={locationId} />;
}

function Document({ locationId, document }: ScreenProps['Document']) {
  const { db, engine } = useTill();
  const reopen = useReopenFlow(db, engine, locationId);
  return <DocumentScreen db={db} engine={engine} locationId={locationId} document={document} reopen={reopen} />;
}

function DocumentWithoutTill({ locationId, document }: ScreenProps['Document']) {
  const { db, engine } = useTill();
  return <DocumentScreen db={db} engine={engine} locationId={locationId} document={document} hasTill={false} />;
}

export const DOCUMENT_SCREENS = { Documents, Document } satisfies PosScreens;
export const NO_TILL_DOCUMENT_SCREENS = { Documents, Document: DocumentWithoutTill } satisfies PosScreens;
