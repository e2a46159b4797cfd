import { useImperativeHandle, useRef } from 'react';
import { View, type LayoutChangeEvent } from 'react-native';
import SignatureCanvas, { type SignatureViewRef } from 'react-native-signature-canvas';
import { fitStrokes } from './fit-strokes';
import type { SignaturePadProps } from './signature-pad';

/** The sheet's own buttons aren't shown: whoever shows the sheet has some that look like the rest of the till. */
const FOOTER_DP = 50;
const WEB_STYLE = `
  .m-signature-pad { border: none; box-shadow: none; }
  .m-signature-pad--body { border: none; height: calc(100% - ${FOOTER_DP}px); }
  .m-signature-pad--footer { justify-content: center; }
  .m-signature-pad--footer .button { display: none; }
`;

/** A sheet to sign on with a finger. */
export function SignaturePad({ ref, description, onRead, onEmpty }: SignaturePadProps) {
  const canvas = useRef<SignatureViewRef>(null);
  const size = useRef({ width: 0, height: 0 });
  const isReading = useRef(false);
  useImperativeHandle(ref, () => ({
    clear: () => canvas.current?.clearSignature(),
    read() {
      isReading.current = true;
      canvas.current?.getData();
    },
  }));

  /** The strokes, as the sheet tells them when it is asked, and again whenever it is given others. */
  function heard(data: string): void {
    const { width, height } = size.current;
    const fitted = fitStrokes(JSON.parse(data), width, height);
    if (fitted) return canvas.current?.fromData(fitted);
    if (isReading.current) canvas.current?.readSignature();
    isReading.current = false;
  }

  function resized({ nativeEvent: { layout } }: LayoutChangeEvent): void {
    const isFirst = size.current.width === 0;
    size.current = { width: layout.width, height: layout.height - FOOTER_DP };
    if (!isFirst) canvas.current?.getData();
  }

  return (
    <View onLayout={resized} style={{ flex: 1 }}>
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
        onGetData={heard}
      />
    </View>
  );
}
