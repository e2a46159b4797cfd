import { useIsFocused } from '@react-navigation/native';
import { useEffect, useState } from 'react';
import { usePosNavigation } from '../../../../ui/navigation/use-pos-navigation';

/**
 * The way out of a form whose work is done: to the page of the work that came of it, or back. An answer may come while
 * something else is in front, and that must stay: then the form goes when it is in front again. Until it is gone, `done`
 * says that nothing is unsaved any more.
 */
export function useLeaveWhenDone(): [done: boolean, leave: (toWorkId?: string) => void] {
  const navigation = usePosNavigation();
  const inFront = useIsFocused();
  const [way, setWay] = useState<{ toWorkId?: string } | null>(null);
  useEffect(() => {
    if (!way || !inFront) return;
    if (way.toWorkId === undefined) navigation.goBack();
    else navigation.replace('WorkDetail', { workId: way.toWorkId });
  }, [way, inFront, navigation]);
  return [way !== null, (toWorkId) => setWay({ toWorkId })];
}
