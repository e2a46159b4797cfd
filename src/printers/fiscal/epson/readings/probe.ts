import { messageOf } from '../../../../domain/message-of';
import { log } from '../../../../platform/log';
import { RtUnreachableError } from '../../rt-unreachable-error';
import { isAccepted, responseDataOf } from '../answer';
import { directIo } from '../commands';
import { SHORT_BUDGET_MS, type EpsonLine } from '../epson-line';

/** "silent": nobody knows what the printer would have said. */
interface Heard {
  kind: 'ok' | 'refused' | 'silent';
  /** Empty unless "ok", as is `data`. */
  answer: string;
  data: string;
}

export type Probe = ReturnType<typeof createProbe>;

/** For readings that take what they can get. Once the printer is gone, nothing more is asked: each try costs seconds. */
export function createProbe(line: EpsonLine, failureText: string) {
  let isGone = false;
  async function ask(command: string): Promise<Heard> {
    const unheard = (kind: Heard['kind']) => ({ kind, answer: '', data: '' });
    if (isGone) return unheard('silent');
    try {
      const answer = await line.post(command, SHORT_BUDGET_MS);
      return isAccepted(answer) ? { kind: 'ok', answer, data: responseDataOf(answer) ?? '' } : unheard('refused');
    } catch (error) {
      log.warn(failureText, messageOf(error));
      isGone = error instanceof RtUnreachableError;
      return unheard('silent');
    }
  }
  return { ask, directIo: (code: string, data: string) => ask(directIo(code, data)) };
}
