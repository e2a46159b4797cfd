import { useIsFocused } from '@react-navigation/native';
import { useEffect, useState } from 'react';
import { usePosNavigation } from '../../../../ui/navigation/use-pos-navigation';

/**
 * The way back from a form whose work is done. An answer may come while something else is in front, and that must stay:
 * then the form goes when it is in front again. Until it is gone, `done` says that nothing is unsaved any more.
 */
export function useLeaveWhenDone(): [done: boolean, leave: () => void] {
  const navigation = usePosNavigation();
  const inFront = useIsFocused();
  const [done, setDone] = useState(false);
  useEffect(() => {
    if (done && inFront) navigation.goBack();
  }, [done, inFront, navigation]);
  return [done, () => setDone(true)];
}
