import { spawn } from 'node:child_process';
import { existsSync, mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { vi } from 'vitest';

/** A serial port of this machine, as Linux gives it to a terminal, with whatever listens on the TCP port at its far end. */
export async function startSerialLine(tcpPort: number) {
  const folder = mkdtempSync(join(tmpdir(), 'serial-'));
  const path = join(folder, 'tty');
  const line = spawn('socat', [`PTY,link=${path}`, `TCP:127.0.0.1:${tcpPort},nodelay`], { stdio: 'ignore' });
  await vi.waitUntil(() => existsSync(path), { timeout: 10_000, interval: 10 });
  return {
    path,
    stop() {
      line.kill();
      rmSync(folder, { recursive: true });
    },
  };
}
