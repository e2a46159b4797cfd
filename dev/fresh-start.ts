import { vi } from 'vitest';

// Test files share a process, since starting one takes longer than most of them. Each still finds it as if it were the first:
// nobody else's clock or network, and modules that remember nothing.
vi.useRealTimers();
vi.unstubAllGlobals();
vi.unstubAllEnvs();
vi.resetModules();
