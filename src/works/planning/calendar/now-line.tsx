import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { MINUTE_MS } from '../../../domain/time/time-zone';
import { houseNow } from '../../../store/server-clock';
import { colors, stroke } from '../../../ui/kit/theme';
import { blockPosition } from './time-grid';

interface NowLineProps {
  today: string;
  timeZone: string;
  startHour: number;
  endHour: number;
}

/** Moves once a minute, for as long as it is shown. */
export function NowLine({ today, timeZone, startHour, endHour }: NowLineProps) {
  const [now, setNow] = useState(houseNow);
  useEffect(() => {
    const timer = setInterval(() => setNow(houseNow()), MINUTE_MS);
    return () => clearInterval(timer);
  }, []);
  const instant = { plannedStartAt: now, plannedEndAt: new Date(now.getTime() + 1) };
  const position = blockPosition(instant, today, timeZone, { startHour, endHour });
  return position && <View style={[styles.line, { top: position.top }]} />;
}

const styles = StyleSheet.create({
  line: {
    position: 'absolute',
    left: 0,
    right: 0,
    height: stroke.thick,
    backgroundColor: colors.primary,
    pointerEvents: 'none',
  },
});
