import { DocumentsScreen } from '../../../../documents/list/documents-screen';
import { DocumentScreen } from '../../../../documents/page/document-screen';
import type { PosScreens, ScreenProps } from '../../../../ui/routes/pos-screens';

const DocumentWithoutTill = ({ document }: ScreenProps['Document']) => (
  <DocumentScreen document={document} hasTill={false} />
);

export const DOCUMENT_SCREENS = { Documents: DocumentsScreen, Document: DocumentScreen } satisfies PosScreens;
export const NO_TILL_DOCUMENT_SCREENS = {
  Documents: DocumentsScreen,
  Document: DocumentWithoutTill,
} satisfies PosScreens;
