import { memo, useEffect, useRef } from 'react';
import { View, type ViewInstance } from 'react-native';
import { veil, type VeilProps } from './veil-look';

let listeners = 0;

/** The register has eighty of them, and in a browser an animated view takes longer to make than the control under it. */
export const Veil = memo(function Veil({ pressed, ...edges }: VeilProps) {
  const view = useRef<ViewInstance>(null);
  useEffect(() => {
    const id = (listeners += 1);
    // Held here: a control that goes away under the finger loses its view a moment before this listener.
    const { style } = view.current as unknown as HTMLElement;
    pressed.addListener(id, (opacity) => {
      style.opacity = String(opacity);
    });
    return () => pressed.removeListener(id);
  }, [pressed]);
  return <View ref={view} style={[veil, edges]} />;
});
