import { defineConfig } from 'vitest/config';

/** What a test waits for may take its time on a busy machine; a second is vitest's own limit. */
const patient = { poll: { timeout: 60_000 } };

export default defineConfig({
  test: {
    projects: [
      { test: { name: 'node', include: ['tests/*.test.ts'], testTimeout: 240_000, hookTimeout: 240_000, expect: patient } },
      {
        test: {
          name: 'browser',
          include: ['tests/browser/*.test.ts'],
          globalSetup: 'tests/browser/setup.ts',
          // Each test paints whole races, and other work may share the machine.
          testTimeout: 600_000,
          hookTimeout: 240_000,
          expect: patient,
          // Pages draw without a graphics card here: side by side they would only wait for each other.
          maxWorkers: 3,
          sequence: { groupOrder: 1 },
        },
      },
    ],
  },
});
