import { useEffect, useState } from 'react';
import { StyleSheet } from 'react-native';
import { PosButton, type PosButtonProps } from '../../ui/kit/controls/pos-button';

/** A wet finger may touch twice within this time. */
const BOUNCE_MS = 300;

/**
 * Leads on from a stage. It stands where the button of the stage before stood, and may take money: it doesn't hear the
 * second half of the tap that brought it.
 */
export function StageButton(button: PosButtonProps) {
  const [hears, setHears] = useState(false);
  useEffect(() => {
    const wait = setTimeout(() => setHears(true), BOUNCE_MS);
    return () => clearTimeout(wait);
  }, []);
  return <PosButton {...button} style={!hears && styles.deaf} />;
}

const styles = StyleSheet.create({ deaf: { pointerEvents: 'none' } });
