import { useImperativeHandle, useRef } from 'react';
import SignatureCanvas from 'react-native-signature-canvas';
import type { SignatureViewRef } from 'react-native-signature-canvas';
import type { SignaturePadProps } from './signature-pad';

/** The sheet's own buttons aren't shown: whoever shows the sheet has some that look like the rest of the till. */
const WEB_STYLE = `
  .m-signature-pad { border: none; box-shadow: none; }
  .m-signature-pad--body { border: none; height: calc(100% - 50px); }
  .m-signature-pad--footer { justify-content: center; }
  .m-signature-pad--footer .button { display: none; }
`;

/** A sheet to sign on with a finger. */
export function SignaturePad({ ref, description, onRead, onEmpty }: SignaturePadProps) {
  const canvas = useRef<SignatureViewRef>(null);
  useImperativeHandle(ref, () => ({
    clear: () => canvas.current?.clearSignature(),
    read: () => canvas.current?.readSignature(),
  }));
  return (
    <SignatureCanvas
      ref={canvas}
      autoClear={false}
      imageType="image/png"
      descriptionText={description}
      clearText="Cancella"
      confirmText="Fatto"
      webStyle={WEB_STYLE}
      onOK={onRead}
      onEmpty={onEmpty}
    />
  );
}
