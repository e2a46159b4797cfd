import { expect, it } from 'vitest';
import type { TillSession } from '../../store/session/till-session';
import { createLanMount } from './lan-mount';

const till = (terminalId: string): TillSession => ({ locationId: 'porto', terminalId, menuId: 'menu' });
const handheld = (terminalId: string): TillSession => ({ ...till(terminalId), handheld: true });

it('runs the end that the device is, and lets its handhelds wait while nobody works at it', async () => {
  const heard: string[] = [];
  const mount = createLanMount({
    startMother({ terminalId }, { session, onSessionChange }) {
      heard.push(`serves as ${terminalId}`);
      const stop = onSessionChange(() => heard.push(`now ${session()?.terminalId ?? 'nobody'}`));
      return () => (stop(), void heard.push(`${terminalId} stops`));
    },
    startHandheld({ terminalId }) {
      heard.push(`works for ${terminalId}`);
      return () => void heard.push(`leaves ${terminalId}`);
    },
  });
  const steps: [TillSession | null, string[]][] = [
    [null, []],
    [till('1'), ['serves as 1']],
    [{ ...till('1'), menuId: 'other' }, []],
    [null, ['now nobody']],
    [till('1'), ['now 1']],
    [till('2'), ['1 stops', 'serves as 2']],
    [handheld('2'), ['2 stops', 'works for 2']],
    [handheld('1'), ['leaves 2', 'works for 1']],
    [null, ['leaves 1']],
    [till('1'), ['serves as 1']],
  ];
  for (const [session, news] of steps) {
    mount.update(session);
    expect(heard.splice(0)).toEqual(news);
  }
  await mount.stop();
  expect(heard).toEqual(['1 stops']);
});
