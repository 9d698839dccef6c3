import type { Reporter } from 'vitest/node';

/** Ends a run with the names of the tests that passed only when they were tried again. */
export const secondTries: Reporter = {
  onTestRunEnd(modules) {
    const tests = modules.flatMap((module) => [...module.children.allTests()]);
    const tried = tests.filter((test) => test.diagnostic()?.flaky);
    if (!tried.length) return;
    console.log('Passed only after another try:');
    for (const { module, fullName } of tried)
      console.log(`  ${module.relativeModuleId}: ${fullName}`);
  },
};
