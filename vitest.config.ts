import { defineConfig } from 'vitest/config';
import { BaseSequencer, type TestSpecification } from 'vitest/node';

/** What a test waits for may take its time on a busy machine; a second is vitest's own limit. */
const patient = { poll: { timeout: 60_000 } };

/** These take longest. Begun last, one of them would keep a single core busy while all others rest. */
const LONGEST = [
  'browser/layout', 'browser/burn', 'browser/tables', 'browser/paid-seat', 'browser/table-race', 'browser/views', 'two-servers',
  'browser/graphics-card', 'browser/sponsors', 'browser/scenery', 'browser/memory', 'browser/ceremony', 'browser/deep-link',
  'browser/accounts', 'browser/share', 'browser/entry', 'browser/garage', 'browser/pixel-noise', 'treasury-hour', 'crowd',
];

class LongestFirst extends BaseSequencer {
  override async sort(files: TestSpecification[]): Promise<TestSpecification[]> {
    const place = ({ moduleId }: TestSpecification): number => {
      const at = LONGEST.findIndex((name) => moduleId.endsWith(`/tests/${name}.test.ts`));
      return at < 0 ? LONGEST.length : at;
    };
    return (await super.sort(files)).sort((a, b) => place(a) - place(b));
  }
}

export default defineConfig({
  test: {
    sequence: { sequencer: LongestFirst },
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
        },
      },
    ],
  },
});
