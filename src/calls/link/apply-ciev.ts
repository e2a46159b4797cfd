type CallState = 'idle' | 'incoming' | 'outgoing' | 'outgoing_ringing' | 'active' | 'ended' | 'missed';

export interface CallIndicators {
  callState: CallState;
  /** Somebody is speaking. */
  callActive: boolean;
}

export interface CievResult extends CallIndicators {
  /** Only when a call has come to its end. */
  outcome?: 'answered' | 'missed';
}

export const NO_CALL: CallIndicators = { callState: 'idle', callActive: false };

/** By "indicator,value": 2 tells of a call, 3 of one that is being set up. */
const CHANGES: Readonly<Record<string, (now: CallIndicators) => CievResult | null>> = {
  '3,1': ({ callActive }) => ({ callState: 'incoming', callActive }),
  '3,2': ({ callActive }) => ({ callState: 'outgoing', callActive }),
  '3,3': ({ callActive }) => ({ callState: 'outgoing_ringing', callActive }),
  '3,0': ({ callActive }) => (callActive ? null : { callState: 'missed', callActive, outcome: 'missed' }),
  '2,1': () => ({ callState: 'active', callActive: true }),
  '2,0': ({ callActive }) => ({
    callState: 'ended',
    callActive: false,
    ...(callActive && { outcome: 'answered' }),
  }),
};

/** What a line from the phone changes; null for nothing. */
export function applyCiev(line: string, now: CallIndicators): CievResult | null {
  const [, indicator, value] = /\+CIEV: *(\d+),(\d+)/.exec(line) ?? [];
  return CHANGES[`${Number(indicator)},${Number(value)}`]?.(now) ?? null;
}
